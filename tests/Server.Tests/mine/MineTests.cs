/*
 * Tests the hidden mine: its pickaxes, which are spent and come back with time, its floors, which
 * are cleared in order, and the shards that can be found there. Nearly all calls go through State,
 * which turns the server's answer into a Mine record, so a test compares the whole state at once
 * and names only what differs from a new mine. Time passes only when a test waits on the account.
 * Floors are counted from 0 in a wish, while Floors tells how many are cleared.
 */
using Xunit;

public sealed class MineTests
{
    const int MostPickaxes = MineRules.MostPickaxes;

    /// <summary>What one rock of the first floor holds.</summary>
    const int ShardsInRock = 5;

    /// <summary>What one rock of each floor holds, from the first to the sixtieth.</summary>
    const int ShardsToSixtieth = 555;

    [Fact]
    public async Task What_a_device_says_of_an_earlier_mine_is_no_reason_to_give_it()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal(new Mine(IsKnown: false), await State(account, "stoneHiddenMineGetState"));
        var earlier = new HiddenMineSeedIfEmptyRequest
        {
            floorProgress = 900,
            goldenPickaxe = 7,
            idempotencyKey = "seed",
        };
        // The seed claims 900 floors and 7 pickaxes, but the mine is a new one with all its
        // pickaxes. Only IsKnown has changed.
        Assert.Equal(new Mine(), await State(account, "stoneHiddenMineSeedIfEmpty", earlier));
    }

    [Fact]
    public async Task Pickaxes_are_spent_once_and_come_back_one_by_one()
    {
        const int Comes = MineRules.SecondsForPickaxe;
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal(new Mine(Pickaxes: MostPickaxes - 5), await Spend(account, 5, "a"));
        // The same key again: 5 pickaxes are gone and not 10.
        Assert.Equal(new Mine(Pickaxes: MostPickaxes - 5), await Spend(account, 5, "a"));
        // One more than the MostPickaxes - 5 that are left. The whole wish is refused, and what
        // there is isn't spent in part.
        Assert.Equal(
            new Mine(Pickaxes: MostPickaxes - 5, IsRefused: true),
            await Spend(account, MostPickaxes - 4, "b")
        );
        // Two pickaxes come back, and 50 seconds of the third have passed, so Comes - 50 are left.
        // Dividing by 60d keeps the fraction of a minute.
        account.WaitMinutes((2 * Comes + 50) / 60d);
        HiddenMineStateResponse later = await account.Ask<HiddenMineStateResponse>("stoneHiddenMineGetState");
        Assert.Equal((MostPickaxes - 3, Comes - 50), (later.goldenPickaxe, later.goldenPickaxeRegenTimer));
        // Whoever looks how long it still takes doesn't make it longer.
        account.WaitMinutes((later.goldenPickaxeRegenTimer + 1) / 60d);
        Assert.Equal(new Mine(Pickaxes: MostPickaxes - 2), await State(account, "stoneHiddenMineGetState"));
        // Far more time than is needed for the rest, but the mine stops at MostPickaxes.
        account.WaitDays(3);
        Assert.Equal(new Mine(), await State(account, "stoneHiddenMineGetState"));
    }

    /// <summary>He has dug without a line, and the server hears of it five hours later, blow by blow.</summary>
    [Fact]
    public async Task Pickaxes_come_back_from_when_they_were_worn_out()
    {
        // A division of whole numbers: a pickaxe that is only partly back doesn't count.
        const int Hours = 5,
            HaveCome = Hours * 3600 / MineRules.SecondsForPickaxe;
        await using OneAccount account = await OneAccount.Start();
        await State(account, "stoneHiddenMineSeedIfEmpty", new HiddenMineSeedIfEmptyRequest());
        account.WaitDays(1);
        // Each blow has a key of its own, so all of them count. With the last one below they make
        // MostPickaxes, and as the clock stands still meanwhile, all are dated to the same moment
        // five hours ago. The mine was empty then, and has regained HaveCome since.
        for (int blow = 1; blow < MostPickaxes; blow++)
            await Spend(account, 1, $"{blow}", Hours * 3600);
        Assert.Equal(new Mine(Pickaxes: HaveCome), await Spend(account, 1, "last", Hours * 3600));
        // Of what is told late again, nothing more has come back meanwhile.
        Assert.Equal(new Mine(Pickaxes: HaveCome - 1), await Spend(account, 1, "again", Hours * 3600));
    }

    [Fact]
    public async Task Floors_count_once_and_in_their_order()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal(new Mine(IsRefused: true), await Clear(account, 1));
        Assert.Equal(new Mine(Floors: 1), await Clear(account, 0));
        // A floor that was refused before may be right now, and a repeated wish is told how things stand.
        Assert.Equal(new Mine(Floors: 2), await Clear(account, 1));
        Assert.Equal(new Mine(Floors: 2), await Clear(account, 0));
    }

    [Fact]
    public async Task Only_developers_are_given_pickaxes_and_floors()
    {
        await using OneAccount account = await OneAccount.Start();
        // The state after spending, marked as refused: whoever isn't a developer gets an answer in
        // which pickaxes and floors are unchanged.
        Mine refused = await Spend(account, 5, "a") with { IsRefused = true };
        Assert.Equal(refused, await Grant());
        Assert.Equal(refused, await Advance(account, 30));
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        Assert.Equal(new Mine(Pickaxes: MostPickaxes - 5 + 3), await Grant());
        Assert.Equal(new Mine(Floors: 30, Pickaxes: MostPickaxes - 5 + 3), await Advance(account, 30));

        Task<Mine> Grant() =>
            State(account, "stoneHiddenMineGrantPickaxe", new HiddenMineGrantPickaxeRequest { amount = 3 });
    }

    [Fact]
    public async Task Whoever_comes_down_to_the_thirtieth_floor_is_a_member_for_a_while()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        // With 28 floors cleared he stands on the 29th. Clearing index 28 makes 29, and so he
        // comes to the thirtieth.
        await Advance(account, 28);
        Assert.False(await IsMember());
        await Clear(account, 28);
        Assert.True(await IsMember());

        async Task<bool> IsMember() =>
            (
                await account.Ask<IapRestoreEntitlementsResponse>(
                    "iapRestoreEntitlements",
                    new IapRestoreEntitlementsRequest()
                )
            ).entitlements.Exists(static one => one.entitlementId == "membership_mining");
    }

    [Fact]
    public async Task Rocks_hold_no_more_than_lies_down_to_the_floor_that_he_digs()
    {
        await using OneAccount account = await OneAccount.Start();
        // All the rocks of the first floor, which he digs without having cleared it. After that
        // one more rock is too much until floor 0 is cleared and the second floor lies open.
        Assert.True(await Find(account, MineRules.DropsOnFloor * ShardsInRock));
        Assert.False(await Find(account, ShardsInRock));
        await Clear(account, 0);
        Assert.True(await Find(account, ShardsInRock));
    }

    /// <summary>A device may tell of its floors before it tells of the pickaxes.</summary>
    [Fact]
    public async Task Nobody_digs_more_floors_than_he_had_pickaxes_for()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal(MostPickaxes, await Dig());
        Assert.True(await Find(account, MineRules.DropsOnFloor * ShardsToSixtieth));
        Assert.False(await Find(account, 1));
        // Whoever keeps all his pickaxes gets no new ones.
        account.WaitDays(1);
        // A full day has passed, but the mine was full, since clearing floors spends no pickaxes
        // by itself. So there is still no floor more.
        Assert.Equal(MostPickaxes, await Dig());
        await Spend(account, MostPickaxes, "all");
        // These are the pickaxes for the floors that were told before, so spending them now opens
        // no new ones. Only the two that come back afterwards do.
        Assert.Equal(MostPickaxes, await Dig());
        account.WaitMinutes(2 * MineRules.SecondsForPickaxe / 60d);
        Assert.Equal(MostPickaxes + 2, await Dig());

        // Clears floor after floor until the server refuses, and returns how many are cleared; the
        // refusal still tells that number. The limit of 100 ends the loop if no refusal ever
        // comes.
        async Task<int> Dig()
        {
            Mine told = await State(account, "stoneHiddenMineGetState");
            while (told is { IsRefused: false, Floors: < 100 })
                told = await Clear(account, told.Floors);
            return told.Floors;
        }
    }

    static Task<Mine> Spend(OneAccount account, int pickaxes, string key, int secondsAgo = 0) =>
        State(
            account,
            "stoneHiddenMineSpendPickaxe",
            new HiddenMineSpendPickaxeRequest
            {
                amount = pickaxes,
                idempotencyKey = key,
                secondsAgo = secondsAgo,
            }
        );

    /// <summary>
    /// The key depends only on the floor, so a second try at a floor repeats the first wish. A
    /// refusal must therefore not be remembered for the key, or floor 1 could never be cleared
    /// after it was asked for too early.
    /// </summary>
    static Task<Mine> Clear(OneAccount account, int floor) =>
        State(
            account,
            "stoneHiddenMineClearFloor",
            new HiddenMineClearFloorRequest { expectedFloor = floor, idempotencyKey = $"hm:clear:f{floor}" }
        );

    static Task<Mine> Advance(OneAccount account, int floors) =>
        State(account, "stoneHiddenMineAdvanceFloor", new HiddenMineAdvanceFloorRequest { amount = floors });

    /// <summary>
    /// Takes an InvalidOperationException as the server's refusal of the find. Any other exception
    /// goes through and fails the test.
    /// </summary>
    static async Task<bool> Find(OneAccount account, int shards)
    {
        try
        {
            await account.Find("stone_shard", shards, MineRules.Found);
        }
        catch (InvalidOperationException)
        {
            return false;
        }
        return true;
    }

    /// <summary>
    /// Leaves out the time to the next pickaxe, since it would differ in nearly every comparison.
    /// The test that needs it asks the server directly.
    /// </summary>
    static async Task<Mine> State(OneAccount account, string function, object? asked = null)
    {
        HiddenMineStateResponse told = await account.Ask<HiddenMineStateResponse>(function, asked);
        return new(told.floorProgress, told.goldenPickaxe, IsRefused: !told.ok, IsKnown: told.seeded);
    }

    /// <summary>The mine as the server tells of it; left out, all is as in a new one.</summary>
    /// <param name="IsKnown">The game has asked for the mine before.</param>
    sealed record Mine(int Floors = 0, int Pickaxes = MostPickaxes, bool IsRefused = false, bool IsKnown = true);
}
