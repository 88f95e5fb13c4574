using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>Introduces what the campaign has opened, once to each account and a little at a time.</summary>
public sealed class FeatureIntroductions(GameManager game, InputHold hold, NewThings news)
{
    const float LongestFetchSeconds = 3;

    /// <summary>
    /// Stored for an introduction once all its panels were seen. While some are missing, the stored number is this plus
    /// the number of seen ones.
    /// </summary>
    const int AllShown = 1;
    const int MostADay = 2;

    /// <summary>
    /// The hour at which a day begins here, by the player's own clock. For a player who goes on after midnight it is
    /// still the same day.
    /// </summary>
    const int DayBegins = 5;

    /// <summary>The setting that keeps the last day with introductions, and how many it had.</summary>
    const string DayKey = "camp_content_unlock_popups_of_day";

    /// <summary>The account that plays now.</summary>
    static string Account =>
        AuthRuntimeContext.Uid is { Length: > 0 } uid ? uid : AuthRuntimeContext.Instance.LegacyPlayerId ?? "";

    /// <summary>
    /// Marks everything that is open by now as introduced, after a developer has advanced the account.
    /// </summary>
    public void KnowAll()
    {
        KeyValueStore settings = Game.Of<KeyValueStore>();
        foreach (Introduction one in Introduction.All)
            if (one.IsOpen())
                settings.SetInt(KeyOf(one.BaseKey, Account), AllShown);
        settings.Flush();
    }

    /// <summary>Shows one introduction. The others wait for later arrivals.</summary>
    public IEnumerator Co_RunPendingCampContentUnlockPopups()
    {
        string account = Account;
        KeyValueStore settings = Game.Of<KeyValueStore>();
        Share(settings, account);
        // One number keeps both the day and its count.
        const int NumbersADay = MostADay + 1;
        int today = DateOnly.FromDateTime(game.Clock.GetLocalNow().AddHours(-DayBegins).DateTime).DayNumber;
        int last = settings.GetInt(KeyOf(DayKey, account));
        int shownToday = last / NumbersADay == today ? last % NumbersADay : 0;
        if (shownToday >= MostADay)
            yield break;
        List<Introduction> due =
        [
            .. Introduction.All.Where(one => settings.GetInt(KeyOf(one.BaseKey, account)) != AllShown && one.IsOpen()),
        ];
        if (due.Count == 0 || !news.MayOpen)
            yield break;
        if (IsFetching())
        {
            // The server's answer may say that the player has seen them elsewhere. The hero can walk meanwhile.
            hold.Drop();
            yield return Wait.While(IsFetching, LongestFetchSeconds);
        }
        game.SetCampEntryPhase(GameManager.CampEntryPhase.ContentUnlock);
        hold.ReleaseUnlessOfferOpens();
        // Asked again below, since a newcomer may have had a lesson meanwhile, which is enough.
        yield return Wait.While(static () => NewThings.IsPlayerBusy || UIManager.Instance.IsTransitioning);
        if (news.MayOpen)
            yield return Co_ShowFirst(due, settings, account, today * NumbersADay + shownToday + 1);
    }

    /// <param name="dayCount">Kept under <see cref="DayKey"/> once something was shown.</param>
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
            news.NoteOpened();
            LimitedPackageCampService.Offers.DeferAutoPopupForCurrentArrival("content_unlock");
            yield return hub.Co_ReadNews();
            int seen = panel + 1;
            Keep(settings, account, one.BaseKey, seen < one.Panels.Count ? AllShown + seen : AllShown);
            Keep(settings, account, DayKey, dayCount);
            settings.Flush();
            SaveLoadDataManager.Instance.Copies.Want();
            RetentionTelemetry.ReportContent(one.Content, RtContentPhase.Viewed, one.BaseKey, dedup: RtDedup.Visit);
            yield break;
        }
    }

    /// <param name="howFar">The stored number; see <see cref="AllShown"/>.</param>
    static int NextPanel(Introduction one, int howFar)
    {
        int seen = howFar - AllShown;
        return seen > 0 && seen < one.Panels.Count ? seen : 0;
    }

    static bool IsFetching() =>
        BackendEndpoints.IsElsewhere
        && (!AuthManager.Instance.IsServerSessionReady || GameCloudSaveAdapter.Instance.IsExchanging);

    /// <summary>Brings together what the player has seen on this device and on others.</summary>
    static void Share(KeyValueStore settings, string account)
    {
        if (SharedOf(account) is not { } shared)
            return;
        foreach (string baseKey in Introduction.All.Select(static one => one.BaseKey).Append(DayKey))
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

    /// <summary>The marks that the save brings to other devices; null while another account's save is loaded.</summary>
    static Dictionary<string, int>? SharedOf(string account) =>
        SaveLoadDataManager.Instance.LocalOwnerUid == account
            ? SaveLoadDataManager.Instance.Local.shownIntroductions
            : null;

    static string KeyOf(string baseKey, string account) =>
        string.IsNullOrWhiteSpace(account) ? baseKey : $"{baseKey}_{account}";
}
