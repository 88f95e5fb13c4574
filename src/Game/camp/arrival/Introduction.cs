using Engine;
using OutGame.Backend;

/// <summary>Introduces something that the campaign has opened.</summary>
/// <param name="BaseKey">The setting that keeps how much of it was shown.</param>
/// <param name="Content">Its name in telemetry.</param>
/// <param name="Panels">They are shown one at a time. Each returns false when it has nothing to show.</param>
sealed record Introduction(
    string BaseKey,
    string Content,
    Func<bool> IsOpen,
    params IReadOnlyList<Func<PopupCanvasManager, bool>> Panels
)
{
    const string SecondChapter = "main_002";

    /// <summary>In the order in which they are shown.</summary>
    public static IReadOnlyList<Introduction> All { get; } =
    [
        new(
            "camp_content_unlock_exchange_popup_shown_v1",
            "exchange",
            static () => HasCleared(1) && CampUnlocks.ShouldShowLateCampElements(),
            static hub => hub.newContent.Open(hub.newContent.exchange)
        ),
        new(
            "camp_content_unlock_stage3_popup_shown_v1",
            "challenge",
            static () => HasCleared(2),
            static hub => hub.OpenTutorialPassContentsPopup(),
            static hub => hub.OpenTutorialMembershipContentsPopup(),
            static hub => hub.OpenTutorialSpecialDungeonContentsPopup()
        ),
        new(
            "camp_content_unlock_rankings_popup_shown_v1",
            "rankings",
            static () => HasCleared(2),
            static hub => hub.newContent.Open(hub.newContent.rankings)
        ),
        new(
            "camp_content_unlock_raid_popup_shown_v1",
            "raid",
            static () => ModeUnlocks.IsOpen(GameModeType.BorderBlockade) && HasGuest(CampGuest.Kind.Raid),
            static hub => hub.newContent.Open(hub.newContent.raid)
        ),
        new(
            "camp_content_unlock_stage5_secret_mine_popup_shown_v1",
            "hidden_mine",
            static () => HasCleared(4),
            static hub => hub.OpenTutorialSecretMineContentsPopup()
        ),
        new(
            "camp_content_unlock_stage5_stone_popup_shown_v1",
            "stone",
            static () => HasCleared(4),
            static hub => hub.OpenTutorialStoneContentsPopup()
        ),
        new(
            "camp_content_unlock_stardust_popup_shown_v1",
            "stardust",
            static () => ModeUnlocks.IsOpen(GameModeType.Stardust),
            static hub => hub.newContent.Open(hub.newContent.stardust)
        ),
        new(
            "camp_content_unlock_stage10_popup_shown_v1",
            "campaign",
            static () => HasCleared(9),
            static hub => hub.OpenTutorialChallengeModeContentsPopup()
        ),
        new(
            "camp_content_unlock_chapter2_popup_shown_v1",
            "campaign",
            static () => HasReachedSecondChapter(-1),
            static hub => hub.OpenTutorialChapter2ContentsPopup()
        ),
        new(
            "camp_content_unlock_challenge2_popup_shown_v1",
            "challenge",
            static () => HasReachedSecondChapter(4),
            static hub => hub.OpenTutorialChallengeMode2ContentsPopup()
        ),
    ];

    /// <param name="stageIndex">Counted from 0.</param>
    static bool HasCleared(int stageIndex) =>
        SaveLoadDataManager.Instance.Server.highestNormalStageCleared >= stageIndex;

    static bool HasGuest(CampGuest.Kind subject) =>
        Game.Own<CampGuestList>().Present(DailyResetPolicy.NowUtcMs).Exists(guest => guest.Subject == subject);

    static bool HasReachedSecondChapter(int clearedStageIndex) =>
        SaveLoadDataManager.Instance.Server.campaignProgress.tracks.Find(track =>
            track is { chapterId: SecondChapter, difficulty: CampaignDifficulty.Normal }
        )
            is { unlocked: true } track
        && track.highestClearedStageIndex >= clearedStageIndex;
}
