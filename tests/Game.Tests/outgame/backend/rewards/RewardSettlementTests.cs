/*
 * Checks how confirmed rewards reach the local save, and how spending waits for those that have
 * not arrived. The tests call RewardSettlement directly, against an InstantServer that notes what
 * it is asked and answers with its Usual text. They follow three steps: ApplyConfirmed writes
 * known totals and names the domains it could not fill, RequestRefresh reads domains anew, and
 * EnsureSpendableAsync holds a wish to spend while a settlement is pending. Read tickets order
 * answers against exact values, so that an older read can't overwrite a newer total. Each test
 * gets a new driver, server and save.
 */
using Engine;
using OutGame.Backend;
using Xunit;
using static OutGame.Backend.RewardSettlement;

public sealed class RewardSettlementTests : IDisposable
{
    /// <summary>
    /// The key joins channel and field with a colon, as MarkExact and IsProtectedFromRead expect
    /// it. The answer succeeds but carries no balance, so a refresh can end well without bringing a
    /// number of its own.
    /// </summary>
    const string Gems = "wallet:StarGem",
        Granted = """{"ok":true,"data":{"ok":true,"entries":[],"maxSatiety":50}}""";

    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly InstantServer _server = new();
    readonly ServerAuthorityData _save;

    public RewardSettlementTests()
    {
        // The save is initialised before its Server part is kept, because the tests read their
        // results from that object. The transport is replaced before signing in, and the usual
        // answer is set last.
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        _save = save.Server;
        FirebaseHttpClient.SetInstanceForTests(_server);
        _driver.SignIn("a");
        _server.Usual = Granted;
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Ids come in several spellings, and the channel is matched without regard to case or outer
    /// spaces: " WALLET " still leads to starGem. Of the id with bars, the fourth part,
    /// fragmentChatri, names the field.
    /// </summary>
    [Theory]
    [InlineData("StarGem", "wallet", "Wallet", "starGem")]
    [InlineData("shine_crystals", " WALLET ", "Wallet", "starGem")]
    [InlineData("4002", "walletKey ", "Keys", "goldenKey")]
    [InlineData("universalFragment", "persistent", "Persistent", "universalFragment")]
    [InlineData("fragment_bronik", "character", "Character", "fragmentBronik")]
    [InlineData("common_reward_v2|character|2044|fragmentChatri||", "character", "Character", "fragmentChatri")]
    [InlineData("any", "characterSkinTicket", "Character", "skinTicket")]
    [InlineData("stone_shard", "inventory", "Inventory", "stoneShard")]
    public void Each_reward_has_its_place(string id, string channel, string domain, string field)
    {
        // The amount is 2 and the total 12. The field must hold 12, so the total is written as it
        // is and the amount is not added.
        Result result = ApplyConfirmed([new(id, 2, channel, 12)], freshGrant: true);
        Assert.Equal($"{domain} None", $"{result.Applied} {result.Missing}");
        Assert.Equal(12, typeof(ServerAuthorityData).GetField(field)?.GetValue(_save));
        // A total that could be placed leaves nothing to read, so no request may go out.
        Assert.Empty(_server.Requests);
    }

    [Fact]
    public void Of_two_equal_rewards_in_one_answer_the_last_total_counts()
    {
        // The totals are 100 and then 150. The second replaces the first; adding them would give
        // 250.
        ApplyConfirmed([new("StarGem", 100, "wallet", 100), new("StarGem", 50, "wallet", 150)], freshGrant: true);
        Assert.Equal(150, _save.starGem);
    }

    /// <summary>
    /// The missing domain comes from the channel or, without one, from the id. An unknown id
    /// without a channel may belong to any of five domains, so all five are named. A blank id names
    /// none, even with a valid channel. The total of -1 is not applied, and its wallet is asked for
    /// instead.
    /// </summary>
    [Theory]
    [InlineData("universal_fragment", "persistent", 3, "Persistent")]
    [InlineData("fragmentChatri", "character", 3, "Character")]
    [InlineData("timed_chocolate", "inventory", 3, "Inventory")]
    [InlineData("5", "walletsatiety", 3, "Satiety")]
    [InlineData("5004", "stone", 3, "Stone")]
    [InlineData("gold", "wallet", 3, "Wallet")]
    [InlineData("crystalstones", "", -1, "Wallet")]
    [InlineData("?", "", 3, "Wallet, Keys, Persistent, Character, Inventory")]
    [InlineData(" ", "wallet", 3, "None")]
    public void A_reward_without_a_known_place_is_asked_for(string id, string channel, int count, string missing)
    {
        Result result = ApplyConfirmed([new(id, 2, channel, count)], freshGrant: true);
        Assert.Equal($"None {missing}", $"{result.Applied} {result.Missing}");
    }

    [Fact]
    public void A_repeated_answer_is_not_believed_and_all_is_read_once_in_its_order()
    {
        // Even an empty list leads to a full read when the grant is not fresh. The requests are
        // compared without stepping the game, so they must have gone out by the time the call
        // returns.
        Result result = ApplyConfirmed([], freshGrant: false);
        Assert.Equal(new(Domain.None, ReplayRecoveryDomains), result);
        Assert.Equal(
            "walletGetBalances walletGetKeys walletGetPersistentState gameCharactersGetAuthority inventoryGetInventory",
            _server.Asked
        );
        // The total of 5 is dropped although its place is known, since a repeated answer may be
        // older than the save.
        ApplyConfirmed([new("StarGem", 1, "wallet", 5)], freshGrant: false);
        Assert.Equal(0, _save.starGem);
    }

    [Fact]
    public void Every_value_is_written_before_anybody_hears_of_one()
    {
        // Only the first event is kept, with all four fields as they stood at that moment. A field
        // written after it would show its old value, and without any event the text would stay
        // empty. Both fail the comparison with "1 2 3 4".
        string seen = "";
        _driver.Find<ItemManager>().OnItemCountChanged += (_, _) =>
            seen = seen.Length > 0 ? seen : $"{_save.goldenKey} {_save.chocolate} {_save.stoneShard} {_save.starGem}";
        ApplyConfirmed(
            [
                new("StarGem", 1, "wallet", 4),
                new("goldenKey", 1, "walletkey", 1),
                new("chocolate", 1, "persistent", 2),
                new("stone_shard", 1, "inventory", 3),
            ],
            freshGrant: true
        );
        Assert.Equal("1 2 3 4", seen);
    }

    [Fact]
    public void Only_an_older_question_is_barred()
    {
        // The ticket is taken before anything is marked, so it stands for a read that began
        // earlier. An empty key protects nothing. After StarGem is marked, this ticket is barred
        // for StarGem alone, while a ticket taken after the mark is not barred.
        ReadTicket asked = CaptureReadTicket();
        MarkExact("");
        Assert.False(IsProtectedFromRead("", asked));
        MarkExact(Gems);
        Assert.True(IsProtectedFromRead(Gems, asked));
        Assert.False(IsProtectedFromRead("wallet:CrystalStone", asked));
        Assert.False(IsProtectedFromRead(Gems, CaptureReadTicket()));
        // The keys here are bare currency names, without "wallet:". The protected one is removed
        // from the dictionary itself, and only CrystalStone is left to be applied.
        Dictionary<string, long> told = new() { ["StarGem"] = 1, ["CrystalStone"] = 2 };
        DropReadProtectedBalances(told, asked);
        Assert.Equal("CrystalStone", Assert.Single(told).Key);
    }

    [Fact]
    public void A_late_answer_knows_when_it_was_asked_for()
    {
        // The answer is held back until the mark has been made. Its Asked ticket must date from
        // the question: if it were taken on arrival, it would be newer than the mark and the old
        // balance would get through.
        var line = new TaskCompletionSource();
        _server.Until = line.Task;
        ServerAnswer<WalletBalancesResponse> late = _driver.Ask(_ =>
        {
            Task<ServerAnswer<WalletBalancesResponse>> asked = BackendClient.Ask(
                BackendClients.Wallet.GetBalancesAsync(CancellationToken.None)
            );
            MarkExact(Gems);
            line.SetResult();
            return asked;
        });
        Assert.True(IsProtectedFromRead(Gems, late.Asked));
    }

    [Fact]
    public void Refreshes_that_are_asked_for_during_another_follow_together_in_their_usual_order()
    {
        var line = new TaskCompletionSource();
        _server.Until = line.Task;
        // This refresh starts at once and is held by the server, so Keys and Wallet have to wait
        // for it. A request for None has nothing to wait for and is complete immediately.
        RequestRefresh(Domain.Persistent);
        Assert.True(RequestRefresh(Domain.None).IsCompleted);
        RequestRefresh(Domain.Keys);
        Task last = RequestRefresh(Domain.Wallet);
        Assert.True(
            HasPendingRefresh(Domain.Keys) && HasPendingRefresh(Domain.Persistent) && !HasPendingRefresh(Domain.Stone)
        );
        // Keys was asked for before Wallet, yet the wallet is read first: the follow-up goes by
        // the fixed order of domains, not by the order of the calls.
        line.SetResult();
        _driver.StepUntil(() => last.IsCompleted, maxSeconds: 1);
        Assert.Equal("walletGetPersistentState walletGetBalances walletGetKeys", _server.Asked);
        Assert.False(HasPendingRefresh(Domain.Wallet | Domain.Keys | Domain.Persistent));
    }

    /// <summary>
    /// The price is 100. A balance of 100 proceeds and 50 falls short, both at once. With 50 and a
    /// settlement pending, the wait lasts 8 seconds and ends in RetryLater, which leaves open
    /// whether the player is really short.
    /// </summary>
    [Theory]
    [InlineData(100, false, "Proceed 0")]
    [InlineData(50, false, "Shortage 0")]
    [InlineData(50, true, "RetryLater 8")]
    public void Whoever_is_short_waits_only_for_what_is_on_its_way(int balance, bool isOnItsWay, string end)
    {
        if (isOnItsWay)
            LetWalletFail();
        Assert.Equal(end, Spend(() => balance));
    }

    [Fact]
    public void Nobody_reads_a_known_purse_again_for_a_gift_that_is_on_its_way()
    {
        // This task never completes, so the claim stays on its way for the whole test. The wait
        // must run out without adding a wallet read.
        _server.Until = new TaskCompletionSource().Task;
        ClaimPendingOverlay.EnqueueMembershipStarGemClaim("a", "20260101", 5, 0).Watch("a gift");
        Assert.Equal("RetryLater 8", Spend(() => 50));
        Assert.DoesNotContain("walletGetBalances", _server.Asked);
    }

    /// <param name="balance">What the player has once the gift is there, after two seconds.</param>
    /// <param name="end">How his wish to spend 100 ends, and after how many seconds.</param>
    [Theory]
    [InlineData(120, "Proceed 2")]
    [InlineData(60, "Shortage 2")]
    public void A_gift_that_comes_in_time_can_be_spent_if_it_is_enough(int balance, string end)
    {
        // The failed read leaves StarGem pending, without which Spend would end in Shortage at
        // once. After two seconds a good read ends the wait, and the new balance decides: 120
        // covers the price of 100, 60 does not.
        LetWalletFail();
        int owned = 50;
        Assert.Equal(
            end,
            Spend(
                () => owned,
                after: 2,
                () =>
                {
                    // The balance changes before the refresh is asked for, so whoever wakes when
                    // that settles already finds the new amount.
                    owned = balance;
                    _server.Usual = Granted;
                    RequestRefresh(Domain.Wallet);
                }
            )
        );
    }

    [Fact]
    public void Nobody_pays_on_a_screen_that_was_left()
    {
        // The view changes after one second, while the gate still waits. It ends then with
        // Abandoned and does not use up its 8 seconds.
        LetWalletFail();
        bool isSame = true;
        Assert.Equal("Abandoned 1", Spend(() => 50, after: 1, () => isSame = false, () => isSame));
    }

    void LetWalletFail()
    {
        // Brings about a pending settlement: the wallet is asked for and the server answers with
        // an error. The last assertion makes sure of this, since the callers' tests would mean
        // little without it. The failing answer stays in force until a test sets another.
        _server.Usual = """{"ok":false,"error":{"code":"INTERNAL"}}""";
        Task asked = RequestRefresh(Domain.Wallet);
        _driver.StepUntil(() => asked.IsCompleted, maxSeconds: 5);
        Assert.True(HasPendingSettlement("StarGem"));
    }

    /// <returns>How it ended, and after how many seconds.</returns>
    string Spend(Func<int> balance, float after = 0, Action? then = null, Func<bool>? isSameView = null)
    {
        // Time is taken from the game's clock and rounded to whole seconds, so that small steps
        // don't show. The limit of 20 seconds leaves room for the full wait of 8.
        TimeSpan began = _driver.Game.Clock.SinceStart;
        Task<SpendGate> asked = EnsureSpendableAsync("StarGem", 100, balance, isSameView);
        if (then is not null)
        {
            _driver.Run(after);
            then();
        }
        _driver.StepUntil(() => asked.IsCompleted, maxSeconds: 20);
        return $"{asked.Result} {(_driver.Game.Clock.SinceStart - began).TotalSeconds:0}";
    }
}
