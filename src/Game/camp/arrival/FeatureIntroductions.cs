using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>What the campaign has opened is introduced once to each account, little by little.</summary>
public sealed class FeatureIntroductions(GameManager game, InputHold hold, NewThings news)
{
    const string SecondChapter = "main_002";
    const float LongestReadingSeconds = 120,
        LongestFetchSeconds = 3;
    const int AllShown = 1,
        MostADay = 2;

    /// <summary>
    /// The hour of the player's own clock: whoever plays on after midnight hasn't begun another evening.
    /// </summary>
    const int DayBegins = 5;

    /// <summary>Under which it is kept how many were shown on the last day that had some.</summary>
    const string DayKey = "camp_content_unlock_popups_of_day";

    static readonly IReadOnlyList<Introduction> _all =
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

    /// <summary>The account that is here now.</summary>
    static string Account =>
        AuthRuntimeContext.Uid is { Length: > 0 } uid ? uid : AuthRuntimeContext.Instance.LegacyPlayerId ?? "";

    /// <summary>For an account that a developer has brought further: what is open by now counts as shown.</summary>
    public void KnowAll()
    {
        KeyValueStore settings = Game.Of<KeyValueStore>();
        foreach (Introduction one in _all)
            if (one.IsOpen())
                settings.SetInt(KeyOf(one.BaseKey, Account), AllShown);
        settings.Flush();
    }

    /// <summary>One introduction on each homecoming. The next ones wait for the next homecomings.</summary>
    public IEnumerator Co_RunPendingCampContentUnlockPopups()
    {
        string account = Account;
        KeyValueStore settings = Game.Of<KeyValueStore>();
        Share(settings, account);
        // Day and count are kept in one number: each day has its own, and behind it one for each that was shown.
        const int NumbersADay = MostADay + 1;
        int today = DateOnly.FromDateTime(game.Clock.GetLocalNow().AddHours(-DayBegins).DateTime).DayNumber;
        int last = settings.GetInt(KeyOf(DayKey, account));
        int shownToday = last / NumbersADay == today ? last % NumbersADay : 0;
        if (shownToday >= MostADay)
            yield break;
        List<Introduction> due =
        [
            .. _all.Where(one => settings.GetInt(KeyOf(one.BaseKey, account)) != AllShown && one.IsOpen()),
        ];
        if (due.Count == 0 || !news.MayOpen)
            yield break;
        if (IsFetching())
        {
            // What he was shown elsewhere is still on its way. He walks about meanwhile.
            hold.Drop();
            yield return Wait.While(IsFetching, LongestFetchSeconds);
        }
        game.SetCampEntryPhase(GameManager.CampEntryPhase.ContentUnlock);
        hold.Release();
        // A lesson in what he has begun is enough for somebody new.
        yield return Wait.While(static () => NewThings.IsPlayerBusy || UIManager.Instance.IsTransitioning);
        if (news.MayOpen)
            yield return Co_ShowFirst(due, settings, account, today * NumbersADay + shownToday + 1);
    }

    /// <param name="dayCount">What is kept of the day once something was shown.</param>
    IEnumerator Co_ShowFirst(List<Introduction> due, KeyValueStore settings, string account, int dayCount)
    {
        PopupCanvasManager hub = PopupCanvasManager.Instance;
        foreach (Introduction one in due)
        {
            int panel = NextPanel(one, settings.GetInt(KeyOf(one.BaseKey, account)));
            while (panel < one.Panels.Count && !one.Panels[panel](hub))
                panel++;
            if (panel == one.Panels.Count)
                continue;
            news.Open();
            LimitedPackageCampService.Offers.DeferAutoPopupForCurrentArrival("content_unlock");
            yield return Wait.While(() => hub.IsTutorialContentsOpenPopupOpen, LongestReadingSeconds);
            if (hub.IsAlive)
                hub.CloseTutorialContentsOpenPopup();
            int seen = panel + 1;
            Keep(settings, account, one.BaseKey, seen < one.Panels.Count ? AllShown + seen : AllShown);
            Keep(settings, account, DayKey, dayCount);
            settings.Flush();
            SaveLoadDataManager.Instance.Copies.Want();
            RetentionTelemetry.ReportContent(one.Content, RtContentPhase.Viewed, one.BaseKey, dedup: RtDedup.Visit);
            yield break;
        }
    }

    /// <param name="howFar">See <see cref="Introduction.BaseKey"/>.</param>
    static int NextPanel(Introduction one, int howFar)
    {
        int seen = howFar - AllShown;
        return seen > 0 && seen < one.Panels.Count ? seen : 0;
    }

    static bool IsFetching() =>
        BackendEndpoints.IsElsewhere
        && (!AuthManager.Instance.IsServerSessionReady || GameCloudSaveAdapter.Instance.IsExchanging);

    /// <summary>What he has seen on one machine is new on none.</summary>
    static void Share(KeyValueStore settings, string account)
    {
        if (SharedOf(account) is not { } shared)
            return;
        foreach (string baseKey in _all.Select(static one => one.BaseKey).Append(DayKey))
        {
            int here = settings.GetInt(KeyOf(baseKey, account));
            int there = shared.GetValueOrDefault(baseKey);
            bool isAllShown = here == AllShown || there == AllShown;
            if (here != there)
                Keep(settings, account, baseKey, isAllShown ? AllShown : Math.Max(here, there));
        }
    }

    static void Keep(KeyValueStore settings, string account, string baseKey, int value)
    {
        settings.SetInt(KeyOf(baseKey, account), value);
        if (SharedOf(account) is { } shared)
            shared[baseKey] = value;
    }

    /// <summary>Marks that go to his other machines with his save; null when another account's is loaded.</summary>
    static Dictionary<string, int>? SharedOf(string account) =>
        SaveLoadDataManager.Instance.LocalOwnerUid == account
            ? SaveLoadDataManager.Instance.Local.shownIntroductions
            : null;

    static string KeyOf(string baseKey, string account) =>
        string.IsNullOrWhiteSpace(account) ? baseKey : $"{baseKey}_{account}";

    /// <param name="stageIndex">From 0 on.</param>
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

    /// <param name="BaseKey">
    /// Under which it is kept how far it was shown: <see cref="AllShown"/>, or as much more as panels were seen.
    /// </param>
    /// <param name="Content">For telemetry.</param>
    /// <param name="Panels">Each says whether it had something to show.</param>
    sealed record Introduction(
        string BaseKey,
        string Content,
        Func<bool> IsOpen,
        params IReadOnlyList<Func<PopupCanvasManager, bool>> Panels
    );
}
