/*
 * Shows, row by row, what the device holds next to what the server reports, while the buttons
 * change the device's purse. Created connects the buttons and toggles, and Started runs Co_Look,
 * which prepares the account and the purse and then calls Compare again and again. The buttons
 * don't refresh the rows themselves; a change shows at the next comparison. The cut toggle sets
 * IsCut on the shared line, and Compare reads it back to decide whether to ask at all.
 */
using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// For developers: earns and spends, with or without a line, and shows what this device has and what the server says.
/// </summary>
public sealed class PurseScreen : Component
{
    const string Reason = "purse_screen";
    const float LookSeconds = 0.5f;
    const int Seeds = 50,
        Gems = 20;

    public required Box rows;
    public required Text waiting;
    public required Button enter,
        earn,
        spend,
        unlock,
        eat;
    public required Toggle cut,
        ads;

    readonly List<PurseRow> _rows = [];

    static UserCurrencyManager Purse => UserCurrencyManager.Instance;
    static ServerLine Line => Game.Of<ServerConnection>().Line;

    /// <summary>Members see no advertisements, so this gives or takes a membership.</summary>
    public static void SetAds(bool areSeen) =>
        ShopManager.Instance.Members.Take([(Membership.AdRemoval, areSeen ? 0 : MembershipTimes.ForEver)]);

    protected override void Created()
    {
        // Inactive rows count too, because Co_Look switches their box on only once the purse is
        // ready.
        rows.Object.GetAllInChildren(_rows, alsoInactive: true);
        enter.Clicked += Enter;
        earn.Clicked += () => Purse.Currencies.TryChangeAtOnce(ItemIDType.StarSeed, Seeds, Reason, key: null);
        spend.Clicked += () => Purse.Currencies.TryChangeAtOnce(ItemIDType.StarGem, -Gems, Reason, key: null);
        unlock.Clicked += () => Purse.Keys.TryChangeAtOnce(ItemIDType.GoldenKey, -1, Reason, key: null);
        eat.Clicked += () =>
            PopupCanvasManager.Instance.OpenSatietyChargePopup(
                static () => PopupCanvasManager.Instance.ShowSystemMessage("purse.eaten"),
                RunEntry.Price
            );
        ads.Changed += SetAds;
        cut.Changed += isSet => Line.IsCut = isSet;
    }

    protected override void Started() => Run(Co_Look());

    IEnumerator Co_Look()
    {
        yield return TryoutAccount.Co_Prepare();
        // Not waited for, so the purse and the rows can be ready while the shop is still being
        // read.
        ShopManager.Instance.Initialize().Watch("reading the shop");
        yield return Purse.InitializeCurrency();
        rows.Object.IsOn = true;
        while (true)
        {
            // The loop goes on only when the comparison is done, so two never overlap, and a slow
            // answer delays the next look.
            yield return Compare();
            yield return Wait.RealSeconds(LookSeconds);
        }
    }

    /// <summary>Only reads the server's numbers, so that those of the device stay as they are.</summary>
    async Task Compare()
    {
        Dictionary<string, long> told = Line.IsCut ? [] : await AskCounts();
        // These keys must match the rows' names exactly, capitals included: a row with another
        // name, or with its empty default, throws at the lookup below.
        Dictionary<string, int> here = new()
        {
            ["StarGem"] = Purse.StarGem,
            ["StarSeed"] = Purse.StarSeed,
            ["goldenKey"] = Purse.GoldenKey,
            ["satiety"] = Purse.Satiety,
        };
        foreach (PurseRow row in _rows)
        {
            row.device.Value = $"{here[row.what]}";
            // A dash means that the server told nothing, which differs from a count of 0.
            row.server.Value = told.TryGetValue(row.what, out long count) ? $"{count}" : "—";
        }
        waiting.Show("purse.waiting", $"{DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count}");
    }

    /// <summary>Empty if the server doesn't answer.</summary>
    async Task<Dictionary<string, long>> AskCounts()
    {
        var balances = await BackendClient.Ask(BackendClients.Wallet.GetBalancesAsync(Lifetime));
        var satiety = await BackendClient.Ask(BackendClients.Wallet.GetSatietyAsync(Lifetime));
        // Both answers are needed: if only the balances arrive, the result is still empty and each
        // row shows a dash.
        if (balances.Said?.entries is not { } entries || satiety.Said is not { } food)
            return [];
        Dictionary<string, long> told = entries.ToDictionary(entry => entry.currency, entry => (long)entry.amount);
        // Satiety and golden keys come with the second answer, so they are added to the balances
        // by hand.
        told["satiety"] = food.satiety;
        told["goldenKey"] = food.goldenKey;
        return told;
    }

    /// <summary>Begins and pays a run, since the server only counts star seeds that were found in one.</summary>
    static void Enter()
    {
        // The old run's progress is reset before the new one is paid.
        SaveLoadDataManager.Instance.ResetRunProgress(
            saveNow: false,
            startFloor: 0,
            keepKarma: false,
            karmaShopHubZeroRunCurrency: false
        );
        Purse.Runs.TryPay(RunEntry.Price, (int)PlayerType.Warrior, Reason, isSpecialMode: false);
    }
}
