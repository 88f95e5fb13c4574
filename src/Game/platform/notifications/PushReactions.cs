using Engine;
using OutGame.Analytics;
using OutGame.Backend;

/// <summary>
/// Reacts to the messages of the server. Most of them say that some data has changed. The game then forgets its copy,
/// and the next screen that needs the data asks for it again.
/// </summary>
public sealed class PushReactions
{
    const int RecentEventIdCapacity = 100;
    const string NewMail = "new_mail",
        NoticeChanged = "notice_changed",
        MailboxChanged = "mailbox_changed",
        ShopCatalogChanged = "shop_catalog_changed",
        GachaConfigChanged = "gacha_config_changed",
        GenericEventChanged = "generic_event_changed";

    /// <summary>
    /// Sent by hand, by the people who run the server, to make all games read one kind of data again.
    /// </summary>
    const string OpsRefresh = "ops_refresh";

    static readonly IReadOnlyList<string> _campaign = ["utm_source", "utm_medium", "utm_campaign", "utm_content"];

    readonly Queue<string> _recentEventIds = [];
    Uri? _link;

    static bool IsInCamp =>
        GameManager.Instance.CurrentState == GameManager.GameState.Camp && !GameManager.Instance.onTransition;

    public void Take(IReadOnlyDictionary<string, string> data)
    {
        string type = data.GetValueOrDefault("type", "");
        bool comesOnce = type is not ("" or NewMail);
        if (comesOnce && !TryRemember(data.GetValueOrDefault("eventId", "")))
            return;
        // When this fails, the rest of the message still counts.
        try
        {
            React(type, data.GetValueOrDefault("scope", ""));
        }
        catch (Exception problem)
        {
            Log.Warning($"[push] \"{type}\" went wrong: {problem.GetType().Name}: {problem.Message}");
        }
        ReportCampaign(data);
        if (data.TryGetValue("deep_link", out string? link) && OwnPage(link) is { } page)
            _link = page;
        if (
            data.TryGetValue("title", out string? title)
            && Game.Current.Application is { HasFocus: false } or { IsPaused: true }
            && PushNotificationConsent.MayTellNow
        )
            Game.Of<IDesktop>().Tell(Read(title), Read(data.GetValueOrDefault("text", "")));
    }

    /// <summary>Opens the page of the last message once the player is in the camp and looks at the game.</summary>
    public void OpenWaitingLink()
    {
        if (_link is not { } page || !IsInCamp || !Game.Current.Application.HasFocus)
            return;
        _link = null;
        Game.Of<IDesktop>().Open(page);
    }

    static void ReportCampaign(IReadOnlyDictionary<string, string> data)
    {
        AnalyticsParam[] campaign =
        [
            .. from name in _campaign
            let value = data.GetValueOrDefault(name, "")
            where value.Length > 0
            select AnalyticsParam.Of(name, value),
        ];
        if (campaign.Length > 0)
            AnalyticsEventManager.Instance.LogMirroredEvent(AnalyticsEvent.CampaignDetails, campaign);
    }

    /// <summary>
    /// The page, if it is one of the game's own server. Others are never opened, since a message could name any page.
    /// </summary>
    static Uri? OwnPage(string link) =>
        Uri.TryCreate(link, UriKind.Absolute, out Uri? page)
        && page is { UserInfo: "" }
        && page.Scheme == Uri.UriSchemeHttps
        && page.Host == new Uri(BackendEndpoints.FunctionsBaseUrl).Host
            ? page
            : null;

    /// <summary>The text itself, or the game's own text if the message names the key of one.</summary>
    static string Read(string said) => Game.Of<Texts>().Find(said) ?? said;

    static void React(string type, string scope)
    {
        switch (type)
        {
            case NewMail:
                FixedCanvasManager.InstanceOrNone?.SetPostRedDotVisible(true);
                break;
            case NoticeChanged:
                NoticeService.InvalidateAndStalePreload();
                break;
            case MailboxChanged:
                MailService.InvalidateInboxCachePublic();
                break;
            case ShopCatalogChanged:
                BackendClients.Iap.InvalidatePackageCatalogCache();
                BackendClients.Shop.InvalidateExchangeShopConfigCache();
                break;
            case GachaConfigChanged:
                ShopManager.Instance.Boards.Read(force: true).Watch("asking for the boards of prizes");
                break;
            case GenericEventChanged:
                BackendClients.GenericEvent.InvalidateActiveEventsCache();
                break;
            // Asked for by hand, this means the packages alone.
            case OpsRefresh when scope == ShopCatalogChanged:
                BackendClients.Iap.InvalidatePackageCatalogCache();
                break;
            case OpsRefresh when scope is NoticeChanged or MailboxChanged or GachaConfigChanged or GenericEventChanged:
                React(scope, "");
                break;
            case OpsRefresh:
                Log.Warning($"[push] nothing is refreshed for \"{scope}\"");
                break;
        }
    }

    /// <summary>False for an event that has come before. An event without a number is always new.</summary>
    bool TryRemember(string eventId)
    {
        if (eventId.Length == 0)
            return true;
        if (_recentEventIds.Contains(eventId))
            return false;
        _recentEventIds.Enqueue(eventId);
        if (_recentEventIds.Count > RecentEventIdCapacity)
            _recentEventIds.Dequeue();
        return true;
    }
}
