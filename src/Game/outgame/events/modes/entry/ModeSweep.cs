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

    public static void Ask(ModeBannerEntry entry, int level, int multiplier) =>
        SweepPopup.Ask(() => Problem(entry, multiplier), () => Take(entry, level, multiplier));

    /// <summary>The key of the text that says why a sweep isn't possible now; null when it is.</summary>
    static string? Problem(ModeBannerEntry entry, int multiplier)
    {
        if (!SpecialDungeonEntryMultiplier.IsMembershipSatisfied(multiplier))
            return "UI_ReqMembership_Info";
        if (ModeEntryWish.ShortageFor(entry, ModeEntryWish.KeysFor(entry, multiplier)) is { } shortage)
            return shortage;
        return GameManager.Instance.CanStartSpecialModeFromLobby(entry.mode, out _)
            ? null
            : "UI_EventEntryTemporarilyUnavailable_Info";
    }

    static async Task Take(ModeBannerEntry entry, int level, int multiplier)
    {
        ServerAnswer<EventSweepResponse?> said = await BackendClient.Ask(
            Game.Own<ModeEntryFlow>()
                .Alone(() => CampaignProgressService.SweepEventAsync(entry.mode, level, multiplier)),
            showLoading: true
        );
        if (said.Granted is not { } answer)
        {
            SweepPopup.Tell(Refusals.Find(said.Refused ?? "") ?? "UI_Auth_RequestFailed_Info");
            return;
        }
        if (entry.mode == GameModeType.GoldenGhoul)
            DailyQuestManager.Instance.ReportConfirmedProgress(
                DailyQuestType.KillGoldenGhoul,
                1,
                AuthRuntimeContext.Uid
            );
        SweepPopup.ShowGranted(answer.grantedRewards);
    }
}
