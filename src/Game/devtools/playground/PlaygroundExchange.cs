/*
 * Opens the exchange shop with a purse filled by real quest rewards. Co_Prepare sets up the
 * account, lets Earn claim the daily quests and then presses the exchange button. The server
 * button switches a canned refusal on and off in the shared ServerLine, and ShowServer tells which
 * of the two holds.
 */
using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>The exchange shop for a player who has done today's quests. One button makes the server refuse.</summary>
public sealed class PlaygroundExchange : Component
{
    /// <summary>
    /// The outer "ok" says that the call went through, the inner one that the exchange was refused,
    /// so the client meets a refusal and not a broken connection.
    /// </summary>
    const string Function = "gameShopExecuteExchange",
        TooFew = """{"ok":true,"data":{"ok":false,"error":"ERR_INSUFFICIENT_CURRENCY"}}""";

    public required Button exchange,
        server;
    public required Text serverState;

    static ServerLine Line => Game.Of<ServerConnection>().Line;

    protected override void Created()
    {
        exchange.Clicked += static () => PopupCanvasManager.Instance.OpenExchangeShopPopup();
        server.Clicked += () =>
        {
            // Null lets the calls get their usual answers. Otherwise only the function named as
            // key gets the canned one.
            Line.Instead = Line.Instead is null ? new Dictionary<string, string> { [Function] = TooFew } : null;
            ShowServer();
        };
    }

    protected override void Started() => Run(Co_Prepare());

    IEnumerator Co_Prepare()
    {
        ShowServer();
        yield return TryoutAccount.Co_Prepare();
        yield return Earn();
        exchange.Press();
    }

    void ShowServer() => serverState.Show(Line.Instead is null ? "exchange.server" : "exchange.server_refuses");

    static async Task Earn()
    {
        DailyQuestManager today = DailyQuestManager.Instance;
        await today.SyncAsync();
        // Reports each selected quest at its target value, so that it counts as done. Ids that the
        // config doesn't know give null and are dropped by OfType.
        List<QuestProgressSyncEntryFb> done =
        [
            .. today
                .SelectedQuests.Select(today.Config.GetQuestById)
                .OfType<DailyQuestData>()
                .Select(static quest => new QuestProgressSyncEntryFb
                {
                    questId = quest.questId,
                    progress = quest.targetValue,
                }),
        ];
        await BackendClient.Ask(
            BackendClients.Quest.ClaimAllAsync(
                new() { idempotencyKey = PurseCalls.NewKey, progressEntries = done },
                CancellationToken.None
            )
        );
        // Comes after the claim, so that the purse includes the rewards.
        await UserCurrencyManager.Instance.InitializeCurrency();
    }
}
