/// <summary>Brings the hero back to the camp when a puzzle is solved.</summary>
static class PuzzleEnd
{
    public static bool IsPossible =>
        GameManager.Instance.CurrentState == GameManager.GameState.InRun && !GameManager.Instance.onTransition;

    /// <summary>False when the hero is already on his way somewhere else.</summary>
    public static bool TryGoHome()
    {
        if (!IsPossible)
            return false;
        GameManager.Instance.ReturnToCamp(restoreHubPreparation: true, suppressDailyGiftAutoOpen: true, TellSolved);
        return true;
    }

    /// <summary>The cover closes with the last push or slide, so he reads it in the camp.</summary>
    static void TellSolved() => TransitionCanvasManager.Instance.Place.TellLine("puzzle.solved", null);
}
