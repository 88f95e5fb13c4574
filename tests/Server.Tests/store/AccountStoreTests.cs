/*
 * Runs the same checks against each kind of database that Databases names. Work on an account is a
 * function given to Change, which runs it on the account's entries while nobody else changes them,
 * and keeps either all of it or, if it throws, nothing. Two stores opened with the same kind share
 * their data and stand for two hosts. That is why the tests use names of accounts and boards of
 * their own. Coins and Add keep a small sum in an entry, by which lost or doubled work shows.
 */
using System.Globalization;
using Server;
using Xunit;

/// <summary>What every store promises, whichever database is behind it.</summary>
public sealed class AccountStoreTests(Databases databases)
{
    /// <summary>
    /// Passed on from Databases because MemberData looks for the name in the test class itself.
    /// </summary>
    public static TheoryData<string> Kinds => Databases.Kinds;

    [Theory, MemberData(nameof(Kinds))]
    public async Task Changes_of_one_account_never_overlap_on_two_hosts(string kind)
    {
        using IAccountStore one = databases.Open(kind),
            other = databases.Open(kind);
        int inside = 0;
        await Task.WhenAll(
            Enumerable
                .Range(0, 200)
                .Select(i => (i % 2 == 0 ? one : other).Change("overlap", entries =>
                    {
                        // The counter is shared by all 200 pieces of work. If two were inside at
                        // once, one of them would count 2. It needs Interlocked, since the work
                        // may run on several threads.
                        Assert.Equal(1, Interlocked.Increment(ref inside));
                        Add(entries, 1);
                        return Interlocked.Decrement(ref inside);
                    }))
        );
        // Add reads the sum and then writes it, so an overlap could also lose a coin and leave
        // fewer than 200.
        Assert.Equal(200, await one.Change("overlap", Coins));
    }

    [Theory, MemberData(nameof(Kinds))]
    public async Task Two_accounts_change_together_in_any_order(string kind)
    {
        using IAccountStore one = databases.Open(kind),
            other = databases.Open(kind);
        // The accounts are named in both orders at the same time, and from both hosts. A store
        // that locked them simply in the order given could have two changes waiting for each other
        // for ever. Of the 150 coins, 50 go from left to right and 100 back, so left ends at 50
        // and right at -50.
        await Task.WhenAll(
            Enumerable
                .Range(0, 150)
                .Select(i =>
                    (i % 2 == 0 ? one : other).Change(
                        i % 3 == 0 ? "left" : "right",
                        i % 3 == 0 ? "right" : "left",
                        static (giver, taker) =>
                        {
                            // The entries arrive in the order in which the accounts were named,
                            // and a sum may fall below zero.
                            Add(giver, -1);
                            return Add(taker, 1);
                        }
                    )
                )
        );
        // A third of the coins went from left to right, and the others back.
        Assert.Equal((50, -50), (await one.Change("left", Coins), await one.Change("right", Coins)));
    }

    [Theory, MemberData(nameof(Kinds))]
    public async Task Failed_work_leaves_nothing(string kind)
    {
        using IAccountStore store = databases.Open(kind);
        await store.Change("fails", static entries => Add(entries, 5));
        // The work writes to both accounts and to a board before it throws. The exception must
        // reach the caller, and all three writes must be undone, while the 5 coins from the
        // earlier change stay.
        await Assert.ThrowsAsync<InvalidOperationException>(() =>
            store.Change<int>("fails", "fails too", static (one, other) =>
            {
                Add(one, 1);
                Add(other, 1);
                one.PutScore("failed", new("fails", 1, 1, 1, ""));
                throw new InvalidOperationException();
            })
        );
        Assert.Equal(
            (5, 0, 0),
            (
                await store.Change("fails", Coins),
                await store.Change("fails too", Coins),
                await store.Change("fails", static entries => entries.ListScores("failed", 0, 9).Count)
            )
        );
    }

    [Theory, MemberData(nameof(Kinds))]
    public async Task Where_there_is_too_much_only_the_newest_texts_stay_and_those_without_an_end(string kind)
    {
        using IAccountStore store = databases.Open(kind);
        // Ten texts of 9 characters with ends from 1000 to 1009, and one text without an end.
        for (int i = 0; i < 10; i++)
            await store.Change("much", entries =>
            {
                entries.Put($"{i}", "123456789", untilMs: 1000 + i);
                if (i == 0)
                    entries.Put("coins", "for ever");
                return true;
            });
        // This text of another account ends before all the others. It must stay, as making room in
        // one account doesn't touch the next.
        await store.Change("more", static entries =>
        {
            entries.Put("0", "123456789", untilMs: 1);
            return true;
        });
        // 3 + 3 * 9 = 30 characters hold "new" and the texts 9, 8 and 7, while 0 to 6 go. Names
        // are not counted, or there would be room for fewer, and neither is the text without an
        // end, which stays in any case.
        await store.Change("much", static entries =>
        {
            entries.Put("new", "123", untilMs: 2000);
            // Room for this one and three of the others.
            entries.KeepNewest(3 + 3 * 9);
            return true;
        });
        Assert.Equal(
            "789 new coins",
            await store.Change("much", static entries =>
                string.Concat(Enumerable.Range(0, 10).Where(i => entries.Find($"{i}") is not null))
                + (entries.Find("new") is null ? "" : " new")
                + (entries.Find("coins") is null ? "" : " coins")
            )
        );
        Assert.NotNull(await store.Change("more", static entries => entries.Find("0")));
    }

    [Theory, MemberData(nameof(Kinds))]
    public async Task A_board_has_the_last_score_of_each_and_the_best_first(string kind)
    {
        using IAccountStore store = databases.Open(kind);
        // In the order in which the board must list them. The first number decides, and among the
        // tens the higher second number leads. The accounts a and g are equal in all three numbers
        // and follow by name. The largest long and a negative number test the range, and the text
        // of d holds a zero character and half a surrogate pair, which a database may refuse.
        Score[] best =
        [
            new("c", long.MaxValue, 0, 5, "c's"),
            new("a", 10, 2, 9, "a's"),
            new("g", 10, 2, 9, ""),
            new("b", 10, 1, 1, "b's"),
            new("d", 10, 1, 2, "d\0\ud83d"),
            new("e", -1, 0, 0, ""),
        ];
        // Put in from the last to the first, so that the right order can't come from the order of
        // writing. The account a has 99 at first, and its later 10 must replace that although it
        // is lower.
        foreach (Score score in (Score[])[new("a", 99, 0, 0, "before"), .. best.Reverse()])
            await store.Change(score.Account, entries =>
            {
                entries.PutScore("raid", score);
                return true;
            });
        await store.Change("a", entries =>
        {
            Assert.Equal(best[1], entries.FindScore("raid"));
            Assert.Null(entries.FindScore("other"));
            Assert.Equal(
                best.Select(static score => score.Account),
                entries.ListScores("raid", 0, 100).Select(static score => score.Account)
            );
            // Leaves out the first and takes three, which are a, g and b.
            Assert.Equal(best[1..4], entries.ListScores("raid", 1, 3));
            // The number of scores above one is its place on the board. Even the equal a and g get
            // places of their own, 1 and 2.
            Assert.Equal([0, 1, 2, 3, 4, 5], best.Select(score => entries.CountAbove("raid", score)));
            // Clear takes back what was written in the same change, too.
            entries.Put("text", "x");
            entries.Clear();
            return true;
        });
        // The score of a has left the board with its account, so just c is still above g, where
        // there were two before.
        Assert.Equal(
            (null, null, 1),
            await store.Change("a", entries =>
                (entries.Find("text"), entries.FindScore("raid"), entries.CountAbove("raid", best[2]))
            )
        );
    }

    [Theory, MemberData(nameof(Kinds))]
    public async Task What_one_account_alone_may_have_two_never_get(string kind)
    {
        using IAccountStore one = databases.Open(kind),
            other = databases.Open(kind);
        for (int place = 0; place < 20; place++)
        {
            int second = place;
            // Eight players on two hosts reach for the same place at once. Each changes an account
            // of his own, so keeping the changes of one account apart is not enough here.
            bool[] won = await Task.WhenAll(
                Enumerable
                    .Range(0, 8)
                    .Select(number => (number % 2 == 0 ? one : other).Change($"player {number}", entries =>
                        {
                            // Asking and taking happen in one change. The store must see to it
                            // that no other player takes the place in between.
                            if (!entries.IsFree("names", 7, second))
                                return false;
                            entries.PutScore("names", new($"player {number}", 7, second, number, ""));
                            return true;
                        }))
            );
            // Exactly one wins: two would share the name, and none would mean that they had
            // blocked each other.
            Assert.Single(won, static hasWon => hasWon);
            int winner = Array.IndexOf(won, true);
            // To the one who holds it, the place still counts as free.
            Assert.True(await one.Change($"player {winner}", entries => entries.IsFree("names", 7, second)));
        }
    }

    [Theory, MemberData(nameof(Kinds))]
    public async Task Whatever_a_player_invents_is_a_name(string kind)
    {
        using IAccountStore store = databases.Open(kind);
        // The fixed seed gives the same long name on every run.
        var chance = new Random(5);
        string[] names =
        [
            "",
            "\0",
            "x\ud83d",
            "{\"\\,}'; drop table entries; --",
            string.Concat(Enumerable.Range(0, 1000).Select(_ => (char)chance.Next('가', '힣'))),
        ];
        foreach (string account in names)
        {
            await store.Change("names " + account, entries =>
            {
                // Each name serves as account, as entry and as text. It is written twice, so the
                // second must replace the first and not fail on a name that is already there.
                foreach (string name in names)
                {
                    entries.Put(name, "before");
                    entries.Put(name, name);
                }
                return true;
            });
            // Compares the length alone, so a broken character may come back as another, but none
            // may be lost. The five lengths differ, so a mix-up of two names would show.
            foreach (string name in names)
                Assert.Equal(
                    name.Length,
                    (await store.Change("names " + account, entries => entries.Find(name)))?.Length
                );
        }
    }

    [Theory, MemberData(nameof(Kinds))]
    public async Task All_who_have_a_text_are_found_in_pieces(string kind)
    {
        using IAccountStore store = databases.Open(kind);
        for (int number = 0; number < 7; number++)
            await store.Change($"listed {number}", entries =>
            {
                entries.Put(number == 3 ? "other" : "listed", $"{number}");
                return true;
            });
        // Reads two at a time and goes on after the last account found, whose name is made from
        // its text. The pieces are 0 and 1, 2 and 4, 5 and 6, and then an empty one, which ends
        // the loop. Account 3 has no such text and is passed over.
        var found = new List<string>();
        while (
            await store.List("listed", found.LastOrDefault() is { } last ? "listed " + last : "", 2)
                is { Count: > 0 } some
        )
            found.AddRange(some.Select(static one => one.Text));
        Assert.Equal(["0", "1", "2", "4", "5", "6"], found);
    }

    [Theory, MemberData(nameof(Kinds))]
    public async Task What_has_come_to_its_end_is_deleted_and_nothing_else(string kind)
    {
        // The moment of cleaning lies between the two ends. Each call of Clean goes on from where
        // the one before stopped, and null says that it is through.
        const long Soon = 1000,
            Now = 2000,
            Later = 3000;
        string[] names = ["soon 1", "soon 2", "soon 3", "later 1", "later 2", "always"];
        using IAccountStore store = databases.Open(kind);
        foreach (string account in (string[])["ends", "ends too"])
            await store.Change(account, entries =>
            {
                foreach (string name in names[..5])
                    entries.Put(name, "x", name.StartsWith("soon", StringComparison.Ordinal) ? Soon : Later);
                entries.Put("always", "x");
                return true;
            });
        // Written anew with a later end, this text must outlive the cleaning, which would fail if
        // the old end still counted.
        await store.Change("ends too", static entries =>
        {
            entries.Put("soon 2", "anew", Later);
            return true;
        });
        // Three at a time, until there are no more.
        for ((string, string)? last = ("", ""); last is { } after; last = await store.Clean(after, 3, Now)) { }
        // Left asks for the names in the order of the list above, so these results don't depend on
        // how the store sorts.
        Assert.Equal(["later 1", "later 2", "always"], await Left("ends"));
        Assert.Equal(["soon 2", "later 1", "later 2", "always"], await Left("ends too"));

        Task<string[]> Left(string account) =>
            store.Change(account, entries => names.Where(name => entries.Find(name) is not null).ToArray());
    }

    /// <summary>
    /// An account without the entry has 0 coins, so no test has to set it up first.
    /// </summary>
    static int Coins(IEntries entries) => int.Parse(entries.Find("coins") ?? "0", CultureInfo.InvariantCulture);

    /// <summary>
    /// Reads, adds and writes in separate steps, which is right only inside a Change. Returns the
    /// new sum.
    /// </summary>
    static int Add(IEntries entries, int coins)
    {
        coins += Coins(entries);
        entries.Put("coins", coins.ToString(CultureInfo.InvariantCulture));
        return coins;
    }
}
