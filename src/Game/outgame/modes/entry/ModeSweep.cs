using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static EventModeData;

/// <summary>
/// Sweeping: a level of a special dungeon that was won before gives its reward without a run, for a ticket and the
/// usual keys.
/// </summary>
public static class ModeSweep
{
    public static bool CanTake(GameModeType mode, int level)
    {
        if (SpecialMode.Of(mode) is not KeyMode swept || swept.HighestWon < level)
            return false;
        return (swept.OffersLevels || level == swept.OpenLevel)
            && GetEntryPhaseForMode(mode) == SpecialDungeonEntryPhase.KeyEntry
            && StageManager.Instance.GetEventModeClearRewards(mode, level).Count > 0;
    }

    public static void Ask(ModeEntryWish wish) => SweepPopup.Ask(() => Problem(wish), () => Take(wish));

    /// <summary>The key of the text that says why a sweep isn't possible now; null when it is.</summary>
    static string? Problem(ModeEntryWish wish)
    {
        if (wish.Shortage is { } shortage)
            return shortage;
        return GameManager.Instance.CanStartSpecialModeFromLobby(wish.Mode, out _)
            ? null
            : "UI_EventEntryTemporarilyUnavailable_Info";
    }

    static async Task Take(ModeEntryWish wish)
    {
        ServerAnswer<EventSweepResponse?> said = await BackendClient.Ask(
            Game.Own<ModeEntryFlow>()
                .Alone(() => CampaignProgressService.SweepEventAsync(wish.Mode, wish.Level, wish.Multiplier)),
            showLoading: true
        );
        if (said.Granted is not { } answer)
        {
            SweepPopup.Tell(Refusals.Find(said.Refused ?? "") ?? "UI_Auth_RequestFailed_Info");
            return;
        }
        if (wish.Mode == GameModeType.GoldenGhoul)
            DailyQuestManager.Instance.ReportConfirmedProgress(
                DailyQuestType.KillGoldenGhoul,
                1,
                AuthRuntimeContext.Uid
            );
        SweepPopup.ShowGranted(answer.grantedRewards);
    }
}
