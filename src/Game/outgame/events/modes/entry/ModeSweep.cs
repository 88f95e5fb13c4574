using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static EventModeData;

/// <summary>A level of a dungeon that was won before pays without a run. It costs a ticket besides the keys.</summary>
public static class ModeSweep
{
    public static bool CanTake(GameModeType mode, int level)
    {
        if (GetEntryPhaseForMode(mode) != SpecialDungeonEntryPhase.KeyEntry)
            return false;
        ServerAuthorityData server = SaveLoadDataManager.Instance.Server;
        // The star mode pays so only on its highest level, and the golden ghoul on each level that was won.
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

    static string? Blocked(ModeBannerEntry entry, int multiplier) =>
        SweepPopup.Tickets < 1 ? "UI_SweepMode_NotEnoughAccelerationTicket_Text"
        : !SpecialDungeonEntryMultiplier.IsMembershipSatisfied(multiplier) ? "UI_ReqMembership_Info"
        : !ModeEntryWish.CanPay(entry, ModeEntryWish.KeysFor(entry, multiplier)) ? "UI_No_Key"
        : !GameManager.Instance.CanStartSpecialModeFromLobby(entry.mode, out _)
            ? "UI_EventEntryTemporarilyUnavailable_Info"
        : null;

    static async Task Take(ModeBannerEntry entry, int level, int multiplier)
    {
        // The question may have stood there for a while.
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
