using Engine;
using OutGame.Backend;

/// <summary>Texts that several screens of the border share.</summary>
static class RaidWords
{
    /// <summary>Writes how long the season still lasts.</summary>
    public static void TellTimeLeft(Text text, BorderBlockadeSeasonStatus season)
    {
        if (BorderBlockadeService.Instance.IsSeasonEntryClosed(season))
            text.WriteBy(static () => Game.Of<Texts>().Format("time.clock", Game.Of<Texts>().Get("UI_Ended_Name")));
        else
            text.Show("time.clock", TimeLeft.Until(season.endsAtUtcMs));
    }

    /// <summary>Tells the player why the fight couldn't begin.</summary>
    /// <param name="code">What the server or <see cref="RaidRuns.Prepare"/> says; null if nobody knows.</param>
    public static void ShowEntryFailureMessage(string? code)
    {
        Texts texts = Game.Of<Texts>();
        PopupCanvasManager.Instance.ShowSystemMessage(
            code switch
            {
                null => texts.Get("UI_Auth_RequestFailed_Info"),
                RaidRuns.NoKey => texts.Get(Price.ShortageOf(ItemIDType.DimensionKey)),
                RaidRuns.Locked => ModeUnlocks.Condition(GameModeType.BorderBlockade),
                _ => texts.Get(Refusals.Find(code) ?? "UI_EventEntryTemporarilyUnavailable_Info"),
            }
        );
    }
}
