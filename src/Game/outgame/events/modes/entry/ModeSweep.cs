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
        if (GetEntryPhaseForMode(mode) != SpecialDungeonEntryPhase.KeyEntry)
            return false;
        ServerAuthorityData server = SaveLoadDataManager.Instance.Server;
        // In the star mode only the highest level can be swept, and at the golden ghoul each level that was won.
        bool wasWon =
            mode == GameModeType.Stardust
                ? level == GetUnlockedModeLevel(mode) && server.highestStardustCleared >= level
                : server.highestGoldenGhoulCleared >= level;
        return wasWon && StageManager.Instance.GetEventModeClearRewards(mode, level).Count > 0;
    }

    public static void Ask(ModeBannerEntry entry, int level, int multiplier)
    {
        if (Blocked(entry, multiplier) is { } why)
        {
            Tell(why);
            return;
        }
        SweepPopup.Ask(() => Take(entry, level, multiplier).Watch("taking a reward without a run"));
    }

    /// <summary>The key of the text that says why a sweep isn't possible now; null when it is.</summary>
    static string? Blocked(ModeBannerEntry entry, int multiplier) =>
        SweepPopup.Tickets < 1 ? "UI_SweepMode_NotEnoughAccelerationTicket_Text"
        : !SpecialDungeonEntryMultiplier.IsMembershipSatisfied(multiplier) ? "UI_ReqMembership_Info"
        : !ModeEntryWish.CanPay(entry, ModeEntryWish.KeysFor(entry, multiplier)) ? "UI_No_Key"
        : !GameManager.Instance.CanStartSpecialModeFromLobby(entry.mode, out _)
            ? "UI_EventEntryTemporarilyUnavailable_Info"
        : null;

    static async Task Take(ModeBannerEntry entry, int level, int multiplier)
    {
        // Checked again, because the player may have taken a while to answer.
        if (Blocked(entry, multiplier) is { } why)
        {
            Tell(why);
            return;
        }
        ServerAnswer<EventSweepResponse?> said = await BackendClient.Ask(
            Game.Own<ModeEntryFlow>()
                .Alone(() => CampaignProgressService.SweepEventAsync(entry.mode, level, multiplier)),
            showLoading: true
        );
        if (said.Granted is not { } answer)
        {
            Tell(Refusals.Find(said.Refused ?? "") ?? "UI_Auth_RequestFailed_Info");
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

    static void Tell(string key) => PopupCanvasManager.Instance.ShowSystemMessage(key, SystemMessages.UsualSeconds);
}
