using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.IAP;

/// <summary>What the campaign has opened is introduced once to each account of this device.</summary>
public sealed class FeatureIntroductions(GameManager game, InputHold hold, NewThings news)
{
    const string SecondChapter = "main_002";
    const float LongestReadingSeconds = 120;

    static readonly IReadOnlyList<Introduction> _all =
    [
        new("camp_content_unlock_stage3_popup_shown_v1", "challenge", static () => HasCleared(2),
            static hub => hub.OpenTutorialPassContentsPopup(), static hub => hub.OpenTutorialMembershipContentsPopup(), static hub => hub.OpenTutorialSpecialDungeonContentsPopup()),
        new("camp_content_unlock_stage5_secret_mine_popup_shown_v1", "hidden_mine", static () => HasCleared(4), static hub => hub.OpenTutorialSecretMineContentsPopup()),
        new("camp_content_unlock_stage5_stone_popup_shown_v1", "stone", static () => HasCleared(4), static hub => hub.OpenTutorialStoneContentsPopup()),
        new("camp_content_unlock_stage10_popup_shown_v1", "campaign", static () => HasCleared(9), static hub => hub.OpenTutorialChallengeModeContentsPopup()),
        new("camp_content_unlock_chapter2_popup_shown_v1", "campaign", static () => HasReachedSecondChapter(-1), static hub => hub.OpenTutorialChapter2ContentsPopup()),
        new("camp_content_unlock_challenge2_popup_shown_v1", "challenge", static () => HasReachedSecondChapter(4), static hub => hub.OpenTutorialChallengeMode2ContentsPopup()),
    ];

    public IEnumerator Co_RunPendingCampContentUnlockPopups()
    {
        // All rules before the first one is shown, and for the account that is here now.
        string account = AuthRuntimeContext.Instance.FirebaseUid is { Length: > 0 } uid ? uid : AuthRuntimeContext.Instance.LegacyPlayerId ?? "";
        List<Introduction> due = [.. _all.Where(one => Game.Of<KeyValueStore>().GetInt(one.KeyOf(account)) != 1 && one.IsOpen())];
        if (due.Count == 0 || !news.MayOpen) yield break;
        game.SetCampEntryPhase(GameManager.CampEntryPhase.ContentUnlock);
        hold.Release();
        foreach (Introduction one in due)
        {
            if (!news.MayOpen) yield break;
            bool wasShown = false;
            foreach (Func<PopupCanvasManager, bool> open in one.Panels)
            {
                if (PopupCanvasManager.InstanceOrNone is not { } hub || !open(hub)) continue;
                wasShown = true;
                news.Open();
                LimitedPackageCampService.Offers.DeferAutoPopupForCurrentArrival("content_unlock");
                yield return Wait.While(() => hub.IsTutorialContentsOpenPopupOpen, LongestReadingSeconds);
                if (hub.IsAlive) hub.CloseTutorialContentsOpenPopup();
            }
            if (wasShown) Mark(one, account);
        }
    }

    static void Mark(Introduction one, string account)
    {
        KeyValueStore settings = Game.Of<KeyValueStore>();
        settings.SetInt(one.KeyOf(account), 1);
        settings.Flush();
        RetentionTelemetry.ReportContent(one.Content, RtContentPhase.Viewed, one.BaseKey, dedup: RtDedup.Visit);
    }

    /// <param name="stageIndex">From 0 on.</param>
    static bool HasCleared(int stageIndex) => SaveLoadDataManager.Instance?.Server.highestNormalStageCleared >= stageIndex;

    static bool HasReachedSecondChapter(int clearedStageIndex) => SaveLoadDataManager.Instance?.Server.campaignProgress.tracks.Find(
        track => track is { chapterId: SecondChapter, difficulty: CampaignDifficulty.Normal }) is { unlocked: true } track && track.highestClearedStageIndex >= clearedStageIndex;

    /// <param name="BaseKey">Under which it is kept that it was shown.</param>
    /// <param name="Content">For telemetry.</param>
    /// <param name="Panels">Each says whether it had something to show.</param>
    sealed record Introduction(string BaseKey, string Content, Func<bool> IsOpen, params IReadOnlyList<Func<PopupCanvasManager, bool>> Panels)
    {
        public string KeyOf(string account) => string.IsNullOrWhiteSpace(account) ? BaseKey : $"{BaseKey}_{account}";
    }
}
