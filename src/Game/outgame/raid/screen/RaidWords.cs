using Engine;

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
    /// <param name="code">The server's code, or one of the game's own; null if it isn't known.</param>
    public static void ShowEntryFailureMessage(string? code)
    {
        Texts texts = Game.Of<Texts>();
        PopupCanvasManager.Instance.ShowSystemMessage(
            code switch
            {
                "BORDER_BLOCKADE_STAGE_4_LOCKED" or "BORDER_BLOCKADE_STAGE_10_LOCKED" => ModeUnlocks.Condition(
                    GameModeType.BorderBlockade
                ),
                "ERR_EVENT_NOT_ACTIVE" or "BORDER_BLOCKADE_EVENT_NOT_ACTIVE" => texts.Get("UI_EventNotActive_Info"),
                RaidRuns.NoKey => texts.Get(Price.ShortageOf(ItemIDType.DimensionKey)),
                "ERR_PARTY_REQUIRED"
                or "ERR_DIFFICULTY_CONFIG_MISSING"
                or "ERR_CLIENT_CONFIG_MISSING"
                or "BORDER_BLOCKADE_DIFFICULTY_LOCKED"
                or "BORDER_BLOCKADE_RANKING_SEASON_NOT_PROVISIONED"
                or "BORDER_BLOCKADE_RANKING_SEASON_NOT_ACTIVE"
                or "BORDER_BLOCKADE_ATTEMPT_RANKING_POOL_MISSING"
                or RaidRuns.Fought
                or "RANKING_MEMBERSHIP_PENDING" => texts.Get("UI_EventEntryTemporarilyUnavailable_Info"),
                _ => texts.Get("UI_Auth_RequestFailed_Info"),
            }
        );
    }
}
