/*
 * Passes requests for news, special modes and accounts on to three required helpers, and opens and
 * closes the karma shop itself. Closing the shop does more than opening it: it also closes the
 * rearranging popup, resets the shop visit, may change the music, and then locks or unlocks the
 * portal.
 */
using Audio.BGM;

/// <summary>What is opened in the camp: news, special modes, accounts.</summary>
public sealed partial class PopupCanvasManager
{
    public required NewContentPopup newContent;
    public required ModeListOpener modes;
    public required AccountPopupOpener accounts;

    public bool IsTutorialContentsOpenPopupOpen => newContent.IsActive;

    // Each says whether there was something to show.
    public bool OpenTutorialMembershipContentsPopup() => newContent.Open(newContent.membership);
    public bool OpenTutorialPassContentsPopup() => newContent.Open(newContent.pass);
    public bool OpenTutorialQuestContentsPopup() => newContent.Open(newContent.quest);
    public bool OpenTutorialAstraContentsPopup() => newContent.Open(newContent.astra);
    public bool OpenTutorialSpecialDungeonContentsPopup() => newContent.Open(newContent.specialDungeon);
    public bool OpenTutorialSecretMineContentsPopup() => newContent.Open(newContent.secretMine);
    public bool OpenTutorialStoneContentsPopup() => newContent.Open(newContent.stone);
    public bool OpenTutorialChallengeModeContentsPopup() => newContent.Open(newContent.challengeMode);
    public bool OpenTutorialChapter2ContentsPopup() => newContent.Open(newContent.chapter2);
    public bool OpenTutorialChallengeMode2ContentsPopup() => newContent.Open(newContent.challengeMode2);
    public void CloseTutorialContentsOpenPopup() => newContent.Close();

    public void OpenEventModePopup() => modes.Open();
    public void RequestRestoreEventModePopupAfterChildClose() => modes.Restore();
    public void OpenEventModePopupAfterBorderBlockadeRewardClose() => modes.OpenRaid();

    public void OpenKarmaShop()
    {
        // Reported at each opening, before the popup is fetched; without a quest manager the shop
        // opens all the same.
        DailyQuestManager.Instance?.ReportProgress(DailyQuestType.VisitKarmaShop, 1);
        GetPopup<KarmaShopPopup>().Object.Get<KarmaUIController>()?.Open();
    }

    /// <summary>What was arranged there counts, and the way on opens for whoever may go.</summary>
    public void CloseKarmaShop()
    {
        // FindPopup, unlike GetPopup, doesn't make a popup just to close it.
        FindPopup<KarmaShopPopup>()?.Close();
        FindPopup<BlessRearrangePopup>()?.Object.Get<BlessRearrangeController>()?.Close();
        Npc_Hazel.ResetOpenedShopThisVisitForAllInScene();
        // Without a GameManager the popups are closed and the visit is reset, but music and portal
        // stay as they are.
        if (GameManager.Instance is not { } game) return;
        // A missing room or room data gives null, which differs from KarmaShop, so the camp event
        // is raised then, too.
        if (game.CurrentRoom?.roomData?.roomType != RoomType.KarmaShop) Bgm.Raise(BgmEvent.EnterCamp);
        if (Game.Scenes.Find<KarmaShopPortal>() is not { } portal) return;
        // Decided anew at each closing, so a portal that was open can be locked again.
        if (game.ShouldUnlockKarmaShopPortal()) portal.Unlock();
        else portal.Lock();
    }

    public void OpenAccountPopup() => accounts.OpenLink();
    public void OpenRestoreAccountPopup() => accounts.OpenRestore();
}
