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
    const int MostADay = 2,
        NumbersADay = MostADay + 1;

    /// <summary>
    /// The hour at which a day begins here, by the player's own clock. For a player who goes on after midnight it is
    /// still the same day.
    /// </summary>
    const int DayBegins = 5;

    /// <summary>The setting that keeps the last day with introductions, and how many it had.</summary>
    const string DayKey = "camp_content_unlock_popups_of_day";

    static KeyValueStore Settings => Game.Of<KeyValueStore>();

    /// <summary>The account that plays now.</summary>
    static string Account =>
        AuthRuntimeContext.Uid is { Length: > 0 } uid ? uid : AuthRuntimeContext.Instance.LegacyPlayerId ?? "";

    /// <summary>
    /// Marks everything that is open by now as introduced, after a developer has advanced the account.
    /// </summary>
    public void KnowAll()
    {
        foreach (Introduction one in Introduction.All)
            if (one.IsOpen())
                Settings.SetInt(KeyOf(one.BaseKey, Account), AllShown);
        Settings.Flush();
    }

    /// <summary>
    /// Says which of two numbers in <see cref="LocalData.shownIntroductions"/> stands for more. The higher one, but an
    /// introduction that was shown as a whole has a lower one than before.
    /// </summary>
    public static int Further(string key, int one, int other) =>
        (one == AllShown || other == AllShown) && Introduction.All.Any(known => known.BaseKey == key)
            ? AllShown
            : Math.Max(one, other);

    /// <summary>Shows one introduction. The others wait for later arrivals.</summary>
    public IEnumerator Co_RunPendingCampContentUnlockPopups() =>
        news.Co_Show(
            new(OpenFirst)
            {
                IsThere = () => Due(Account).Count > 0,
                // The server's answer may say that the player has seen them elsewhere.
                IsUndecided = IsFetching,
                LongestDecisionSeconds = LongestFetchSeconds,
            }
        );

    /// <summary>None once the day has had its share.</summary>
    List<Introduction> Due(string account)
    {
        Share(account);
        return DayCount(account) % NumbersADay < MostADay
            ?
            [
                .. Introduction.All.Where(one =>
                    Settings.GetInt(KeyOf(one.BaseKey, account)) != AllShown && one.IsOpen()
                ),
            ]
            : [];
    }

    /// <summary>One number that keeps both the day and how many introductions it had.</summary>
    int DayCount(string account)
    {
        int today = DateOnly.FromDateTime(game.Clock.GetLocalNow().AddHours(-DayBegins).DateTime).DayNumber;
        int last = Settings.GetInt(KeyOf(DayKey, account));
        return last / NumbersADay == today ? last : today * NumbersADay;
    }

    IEnumerator? OpenFirst()
    {
        string account = Account;
        PopupCanvasManager hub = PopupCanvasManager.Instance;
        foreach (Introduction one in Due(account))
        {
            int panel = NextPanel(one, Settings.GetInt(KeyOf(one.BaseKey, account)));
            while (panel < one.Panels.Count && !one.Panels[panel](hub))
                panel++;
            if (panel < one.Panels.Count)
                return Co_Read(hub, account, one, seen: panel + 1);
        }
        return null;
    }

    IEnumerator Co_Read(PopupCanvasManager hub, string account, Introduction one, int seen)
    {
        hold.Reach(GameManager.CampEntryPhase.ContentUnlock);
        LimitedPackageCampService.Offers.DeferAutoPopupForCurrentArrival("content_unlock");
        yield return hub.Co_ReadNews();
        Keep(account, one.BaseKey, seen < one.Panels.Count ? AllShown + seen : AllShown);
        Keep(account, DayKey, DayCount(account) + 1);
        Settings.Flush();
        SaveLoadDataManager.Instance.Copies.Want();
        RetentionTelemetry.ReportContent(one.Content, RtContentPhase.Viewed, one.BaseKey, dedup: RtDedup.Visit);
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
    static void Share(string account)
    {
        if (SharedOf(account) is not { } shared)
            return;
        foreach (string baseKey in Introduction.All.Select(static one => one.BaseKey).Append(DayKey))
        {
            int here = Settings.GetInt(KeyOf(baseKey, account));
            int there = shared.GetValueOrDefault(baseKey);
            if (here != there)
                Keep(account, baseKey, Further(baseKey, here, there));
        }
    }

    static void Keep(string account, string baseKey, int value)
    {
        Settings.SetInt(KeyOf(baseKey, account), value);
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
