/*
 * Holds the camp's introductions in the order in which they come up. FeatureIntroductions goes
 * through All, skips those that are closed or stored as fully shown, and calls the panels of the
 * next one until a panel returns true; that one is shown. The stored number counts panels by their
 * position: with three panels it goes from 0 to 2, then 3, then 1 for all shown. Moving or
 * inserting panels therefore changes what a player who is halfway through sees next. A changed
 * BaseKey loses the stored number, so the introduction is shown again. The conditions are
 * evaluated at each call, not when the list is built.
 */
using Engine;
using OutGame.Analytics;
using OutGame.Backend;

/// <summary>Introduces something that the campaign has opened.</summary>
/// <param name="BaseKey">The setting that keeps how much of it was shown.</param>
/// <param name="Content">Its name in telemetry, one of <see cref="RtContent"/>.</param>
/// <param name="Panels">They are shown one at a time. Each returns false when it has nothing to show.</param>
sealed record Introduction(
    string BaseKey,
    string Content,
    Func<bool> IsOpen,
    params IReadOnlyList<Func<PopupCanvasManager, bool>> Panels
)
{
    /// <summary>In the order in which they are shown.</summary>
    public static IReadOnlyList<Introduction> All { get; } =
    [
        new(
            "camp_content_unlock_exchange_popup_shown_v1",
            RtContent.Shop,
            static () => HasCleared(CampUnlocks.ExchangeUnlockStageIndex) && CampUnlocks.ShouldShowLateCampElements(),
            static hub => hub.newContent.Open(hub.newContent.exchange)
        ),
        new(
            "camp_content_unlock_stage3_popup_shown_v1",
            RtContent.Challenge,
            static () => HasCleared(CampUnlocks.Stage3ContentUnlockStageIndex),
            static hub => hub.OpenTutorialPassContentsPopup(),
            static hub => hub.OpenTutorialMembershipContentsPopup(),
            static hub => hub.OpenTutorialSpecialDungeonContentsPopup()
        ),
        new(
            "camp_content_unlock_rankings_popup_shown_v1",
            RtContent.Other,
            static () => HasCleared(CampUnlocks.Stage3ContentUnlockStageIndex),
            static hub => hub.newContent.Open(hub.newContent.rankings)
        ),
        new(
            "camp_content_unlock_raid_popup_shown_v1",
            RtContent.BorderBlockade,
            static () => ModeUnlocks.IsOpen(GameModeType.BorderBlockade) && HasGuest(CampGuest.Kind.Raid),
            static hub => hub.newContent.Open(hub.newContent.raid)
        ),
        new(
            "camp_content_unlock_stage5_secret_mine_popup_shown_v1",
            RtContent.HiddenMine,
            static () => HasCleared(CampUnlocks.Stage5StoneCampUnlockStageIndex),
            static hub => hub.OpenTutorialSecretMineContentsPopup()
        ),
        new(
            "camp_content_unlock_stage5_stone_popup_shown_v1",
            RtContent.Stone,
            static () => HasCleared(CampUnlocks.Stage5StoneCampUnlockStageIndex),
            static hub => hub.OpenTutorialStoneContentsPopup()
        ),
        new(
            "camp_content_unlock_stardust_popup_shown_v1",
            RtContent.KeyDungeon,
            static () => ModeUnlocks.IsOpen(GameModeType.Stardust),
            static hub => hub.newContent.Open(hub.newContent.stardust)
        ),
        new(
            "camp_content_unlock_stage10_popup_shown_v1",
            RtContent.Campaign,
            static () => ModeUnlocks.Cleared >= ModeUnlocks.StageFor(GameModeType.Classic),
            static hub => hub.OpenTutorialChallengeModeContentsPopup()
        ),
        new("camp_content_unlock_chapter2_popup_shown_v1", RtContent.Campaign, HasReachedSecondChapter, static hub =>
            hub.OpenTutorialChapter2ContentsPopup()
        ),
        new(
            "camp_content_unlock_challenge2_popup_shown_v1",
            RtContent.Challenge,
            static () =>
                StageManager.Instance.challengeChapterDefinitions.Exists(static chapter =>
                    ModeUnlocks.IsMet(chapter.UnlockCondition)
                ),
            static hub => hub.OpenTutorialChallengeMode2ContentsPopup()
        ),
    ];

    /// <param name="stageIndex">Counted from 0.</param>
    static bool HasCleared(int stageIndex) => CampUnlocks.HighestCleared >= stageIndex;

    /// <summary>
    /// Asked anew with the current time whenever the raid's introduction is checked. Without such a
    /// guest the introduction counts as closed even if its mode is open: it is neither shown nor
    /// marked, not even by KnowAll, and so can still come at a later arrival.
    /// </summary>
    static bool HasGuest(CampGuest.Kind subject) =>
        Game.Own<CampGuestList>().Present(DailyResetPolicy.NowUtcMs).Exists(guest => guest.Subject == subject);

    /// <summary>
    /// Goes by the tracks in the server's progress, not by the highest cleared stage as HasCleared
    /// does. An unlocked track is enough, and an empty list gives false.
    /// </summary>
    static bool HasReachedSecondChapter() =>
        SaveLoadDataManager.Instance.Server.campaignProgress.tracks.Exists(static track =>
            track
                is {
                    // All three must hold for the same track: a second chapter unlocked only at
                    // another difficulty doesn't count, nor does a normal one that is still
                    // locked. Patterns compare with constants only, so Chapter2Id has to stay one.
                    chapterId: CampaignProgressService.Chapter2Id,
                    difficulty: CampaignDifficulty.Normal,
                    unlocked: true
                }
        );
}
