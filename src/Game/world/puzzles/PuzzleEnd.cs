/// <summary>A solved puzzle leads back to the camp.</summary>
static class PuzzleEnd
{
    public static bool IsPossible =>
        GameManager.InstanceOrNone is { CurrentState: GameManager.GameState.InRun, onTransition: false }
        && TransitionCanvasManager.InstanceOrNone is not null;

    /// <summary>False when something else leads away by now.</summary>
    public static bool TryGoHome()
    {
        if (!IsPossible || GameManager.InstanceOrNone is not { } game)
            return false;
        game.onTransition = true;
        bool isUnderWay = false;
        try
        {
            game.ReturnToCamp(restoreHubPreparation: true, suppressDailyGiftAutoOpen: true);
            return isUnderWay = true;
        }
        finally
        {
            if (!isUnderWay)
                game.onTransition = false;
        }
    }
}
