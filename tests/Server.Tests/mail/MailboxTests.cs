/*
 * Tests which letters the server sends when a device asks for them, what they hold, and how long
 * they stay. Ask sends a reason and a key together with invented gifts, which must never show up
 * in a letter; Claim then takes what the letter really holds. A reason leads to a letter only if
 * the account has a right to it, such as finished lessons or keys that were spent for nothing.
 * Later tests change the limits in the content, or write into the store directly, to see which
 * letters are dropped or kept.
 */
using Server;
using Xunit;

public sealed class MailboxTests
{
    /// <summary>
    /// BundleGifts is written as the test of the contents joins them, in the order of the letter's
    /// rewards. Its three gifts are the 3 that other tests count.
    /// </summary>
    const string Bundle = "pm_tutorial_clear_bundle_v2",
        BundleGifts = "CrystalStone 10, equipment_ticket_advanced 5, ticket_sunny_beach_belpa 1";

    [Fact]
    public async Task Whoever_has_done_his_lessons_gets_one_letter_however_he_asks()
    {
        await using OneAccount account = await OneAccount.Start();
        MailGrantSelfResponse sent = await Ask(account, "tutorial_clear_bundle", "a");
        Assert.Equal((true, Bundle, Bundle), (sent.ok, sent.mailId, Assert.Single(sent.addedMailIds)));
        // A new key makes this a new wish and not a repeated one, so it's the letter's own id that
        // keeps a second one out. The answer is still ok, with nothing added.
        MailGrantSelfResponse again = await Ask(account, "tutorial_clear_bundle", "b");
        Assert.Equal((true, 0), (again.ok, again.addedMailIds.Count));
        // The end of the lessons is the other way to this letter. It changes the account here, but
        // the letter that was asked for earlier stays the only one.
        Assert.True((await account.Ask<TutorialSetDoneResponse>("tutorialSetCampWakeUpDone")).changed);
        Assert.Single(await account.Letters(), static letter => letter.mailId == Bundle);
        Assert.Equal(3, (await Claim(account, Bundle)).rewards.Count);
        await account.Ask<MailDeleteResponse>("mailDeleteMails", new MailDeleteRequest { mailIds = [Bundle] });
        // The letter is claimed and deleted by now. Asking again must not bring it back, or its
        // gifts could be had over and over, so the server has to remember it longer than the
        // mailbox shows it.
        await Ask(account, "tutorial_clear_bundle", "c");
        Assert.DoesNotContain(await account.Letters(), static letter => letter.mailId == Bundle);
    }

    [Fact]
    public async Task The_server_alone_says_what_is_in_a_letter()
    {
        await using OneAccount account = await OneAccount.Start();
        await Ask(account, "tutorial_clear_bundle", "a");
        MailboxBackendEntry letter = Assert.Single(await account.Letters(), static letter => letter.mailId == Bundle);
        // Ask wanted the title \"x\", 9999 days and 99999 StarGem. None of these may come through.
        Assert.Equal(
            ("Mail_Tutorial_Rewards", 30, BundleGifts),
            (
                letter.subject,
                (letter.expiresAt - letter.receivedAt) / GameDays.DayMs,
                string.Join(", ", letter.rewards.Select(static gift => $"{gift.id} {gift.count}"))
            )
        );
    }

    /// <summary>
    /// Both waits are longer than the letter's 30 days, so it's no longer listed when the claim
    /// arrives.
    /// </summary>
    [Theory, InlineData(36), InlineData(100)]
    public async Task Gifts_that_were_taken_without_a_line_are_paid_though_their_letter_has_expired(int days)
    {
        await using OneAccount account = await OneAccount.Start();
        await Ask(account, "tutorial_clear_bundle", "a");
        account.WaitDays(days);
        Assert.DoesNotContain(await account.Letters(), static letter => letter.mailId == Bundle);
        // The key makes the difference. With the key that Claim builds, a letter that is over is
        // refused, as a test below shows; one that begins with \"claim:mailSingle:\" is still
        // paid.
        Assert.Equal(3, (await account.ClaimLetter(Bundle, "claim:mailSingle:" + Bundle)).rewards.Count);
    }

    [Fact]
    public async Task Keys_for_an_entry_that_never_began_come_back_once()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        foreach (string attempt in (string[])["a", "b"])
            await PaidEntries.Begin(account, attempt);
        // The key of entry b goes straight back into the purse, so of the two that were paid only
        // the one for a is still open.
        await PaidEntries.Refund(account, "b");
        await account.AddKeys("rootKey", 2);
        await account.SpendKeys("rootKey", 2);
        // The order of the wishes matters, since each one that is granted uses up what the later
        // ones could claim: the third fails only because the second was sent. The wish stands on
        // both sides of the comparison, so a failure names it.
        foreach (
            (string wish, bool isSent) in new[]
            {
                ("rootKey:1:1:a", false), // This entry was paid with another key.
                ("goldenKey:3:1:a", true), // One was paid, and one comes back.
                ("goldenKey:1:1:a", false), // It has come back by now.
                ("goldenKey:1:1:b", false), // This one came back into the purse.
                ("rootKey:2:1:c", true), // Two were spent without an entry.
                ("rootKey:1:1:d", false), // No more were spent.
                ("goldenKey:1:1:e", false), // This entry was never paid.
                ("StarGem:1:1:f", false),
                ("goldenKey:-1:1:a", false),
                ("goldenKey", false),
            }
        )
            Assert.Equal(
                (wish, isSent),
                (wish, (await Ask(account, "event_key_refund", $"event_refund:GoldenGhoul:{wish}")).ok)
            );
        // The wish for three golden keys was granted, but the letter holds the one that was really
        // owed. The two root keys come in one letter.
        Assert.Equal(
            ["goldenKey 1", "rootKey 2"],
            (await account.Letters())
                .Where(static letter => letter.mailId != "welcome")
                .Select(static letter => $"{letter.rewards[0].id} {letter.rewards[0].count}")
                .Order()
        );
        // The letter has already given back the key for entry a, so the entry itself can't be
        // refunded as well. The two ways share one account of what is owed.
        Assert.Equal("notRefundable", (await PaidEntries.Refund(account, "a")).status);
    }

    [Theory]
    [InlineData("golden_key", "goldenKey")]
    [InlineData("dimension_key", "dimensionKey")]
    [InlineData("rootKey", "rootKey")]
    public async Task Keys_come_back_however_the_game_calls_them(string called, string key)
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        await account.AddKeys(key, 1);
        await account.SpendKeys(key, 1);
        // Only the wish uses the game's name for the key. Adding and spending use the server's
        // name, and the letter must hold that one too, or the key would come back as something
        // that can't be spent.
        Assert.True((await Ask(account, "event_key_refund", $"event_refund:GoldenGhoul:{called}:1:1:a")).ok);
        Assert.Equal(key, (await account.Letters()).Single(static letter => letter.mailId != "welcome").rewards[0].id);
    }

    /// <summary>The liar asks for gifts of his own, under reasons of his own.</summary>
    [Fact]
    public async Task Who_asks_for_anything_owns_what_an_honest_player_owns()
    {
        await using OneAccount honest = await OneAccount.Start(),
            liar = await OneAccount.Start();
        await honest.Ask<TutorialSetDoneResponse>("tutorialSetCampWakeUpDone");
        string[] reasons = ["tutorial_clear_bundle", "event_key_refund", "", "gift", "account_link_1"];
        // The reasons repeat after 5 lies, the form of the key after 3 and the count after 7, so
        // all their combinations have come up after 105. Lie 1, for example, asks under
        // event_key_refund for one goldenKey, though this account has never spent any.
        for (int lie = 0; lie < 10_000; lie++)
            await Ask(
                liar,
                reasons[lie % reasons.Length],
                lie % 3 == 0 ? $"{lie}" : $"event_refund:GoldenGhoul:goldenKey:{lie % 7}:1:{lie}"
            );
        Assert.Equal(await Own(honest), await Own(liar));

        // Claims all that is in the mailbox and tells what the account has afterwards, so goods
        // that were gained outside the letters show up in the final counts too. Sorting makes the
        // order of the letters irrelevant.
        static async Task<string> Own(OneAccount account)
        {
            List<string> gifts = [];
            foreach (MailboxBackendEntry letter in await account.Letters())
                gifts.AddRange(
                    (await Claim(account, letter.mailId)).rewards.Select(static gift =>
                        $"{gift.itemId} {gift.finalCount}"
                    )
                );
            return string.Join(", ", gifts.Order());
        }
    }

    [Fact]
    public async Task Only_letters_that_hold_nothing_any_more_make_room()
    {
        Content content = SteadyContent.Read();
        Economy rules = content.Get<Economy>(Economy.ResourceName);
        rules.lettersKept = 1;
        await using OneAccount account = await OneAccount.Start(content: content);
        await Ask(account, "tutorial_clear_bundle", "a");
        // Only the letter that is lost first is told, and both can be had.
        Assert.Equal([Bundle], (await account.Letters()).Select(static letter => letter.mailId));
        // Neither letter has been claimed, so neither can be deleted, not even the one that the
        // list leaves out for lack of room.
        Assert.Equal(
            0,
            (
                await account.Ask<MailDeleteResponse>(
                    "mailDeleteMails",
                    new MailDeleteRequest { mailIds = [Bundle, "welcome"] }
                )
            ).deletedCount
        );
        Assert.True((await Claim(account, Bundle)).ok);
        // The bundle has been read and makes room, so the letter that was hidden until now is
        // shown.
        Assert.Equal(["welcome"], (await account.Letters()).Select(static letter => letter.mailId));
        // The hidden letter was never lost: its gifts can still be taken, here through another
        // function that claims letters.
        Assert.True(
            (
                await account.Ask<MailClaimResponse>(
                    "borderBlockadeSettlementClaimMail",
                    new MailClaimRequest { mailId = "welcome" }
                )
            ).ok
        );
        // A read letter stays for readLetterDays, counted from its claim. One minute before the
        // end it's still listed, and at the full time it's gone.
        account.WaitMinutes(rules.readLetterDays * 24 * 60 - 1);
        Assert.Single(await account.Letters());
        account.WaitMinutes(1);
        Assert.Empty(await account.Letters());
    }

    [Fact]
    public async Task Of_the_read_letters_the_oldest_makes_room_first()
    {
        Content content = SteadyContent.Read();
        await using OneAccount account = await OneAccount.Start(content: content);
        await Ask(account, "tutorial_clear_bundle", "a");
        // The bundle is read one minute before the welcome letter, which makes it the older of the
        // two.
        foreach (string read in (string[])[Bundle, "welcome"])
        {
            Assert.True((await Claim(account, read)).ok);
            account.WaitMinutes(1);
        }
        Assert.Equal(2, (await account.Letters()).Count);
        // Changed only now, while the server runs, since both letters had to be there first. The
        // next listing already follows the new limit.
        content.Get<Economy>(Economy.ResourceName).lettersKept = 1;
        Assert.Equal(["welcome"], (await account.Letters()).Select(static letter => letter.mailId));
    }

    /// <summary>A device may still show the letter, and ask for all that it shows.</summary>
    [Fact]
    public async Task A_letter_that_is_over_gives_nothing_more_alone_or_with_all()
    {
        await using OneAccount account = await OneAccount.Start();
        await Ask(account, "tutorial_clear_bundle", "a");
        // One day more than the 30 that the letter lasts.
        account.WaitDays(31);
        Assert.False((await Claim(account, Bundle)).ok);
        MailClaimAllResponse all = await account.Ask<MailClaimAllResponse>(
            "gameMailClaimAll",
            new MailClaimAllRequest { mailIds = [Bundle] }
        );
        // A single claim of such a letter fails, but claiming all succeeds with nothing in it, so
        // one stale letter doesn't spoil the whole wish.
        Assert.Equal((true, 0, 0), (all.ok, all.claimedMailIds.Count, all.rewards.Count));
    }

    /// <summary>Another host has newer content, and has put it into the mailbox that both share.</summary>
    [Fact]
    public async Task A_letter_that_this_host_does_not_know_keeps_its_gifts()
    {
        const string Newest = "newest";
        // Declared first and so disposed last, after the store and the server that use the file in
        // it.
        using var folder = new TestFolder();
        string file = folder["accounts.db"];
        await using OneAccount account = await OneAccount.Start(file);
        using IAccountStore store = new SqliteStore(file, TimeSpan.FromSeconds(5), static (_, _) => { });
        // Plays the other host: it opens the same file beside the running server and replaces the
        // account's mailbox with one that holds only the unknown letter.
        await store.Change(account.Player.Identity.uid, static entries =>
        {
            entries.Put(nameof(Mailbox), $$"""{"mails":[{"id":"{{Newest}}"}]}""");
            return true;
        });
        Assert.False((await Claim(account, Newest)).ok);
        MailClaimAllResponse all = await account.Ask<MailClaimAllResponse>(
            "gameMailClaimAll",
            new MailClaimAllRequest { mailIds = [Newest] }
        );
        Assert.Empty(all.claimedMailIds);
        string? kept = await store.Change(account.Player.Identity.uid, static entries => entries.Find(nameof(Mailbox)));
        Assert.Contains(Newest, kept);
        // The text that was put in has no isClaimed. That it's there now shows that the server has
        // written the mailbox anew, and has kept the letter unclaimed while doing so.
        Assert.Contains("\"isClaimed\":false", kept);
    }

    /// <summary>Asks for a letter, and also for a gift, a title and a time that the device has invented.</summary>
    static Task<MailGrantSelfResponse> Ask(OneAccount account, string reason, string key) =>
        account.Ask<MailGrantSelfResponse>(
            "mailGrantSelf",
            new MailGrantSelfRequest
            {
                reasonCode = reason,
                idempotencyKey = key,
                subject = "x",
                expiresAfterDays = 9999,
                rewards =
                [
                    new()
                    {
                        type = "currency",
                        id = "StarGem",
                        count = 99999,
                    },
                ],
            }
        );

    /// <summary>
    /// The key follows from the id alone, so claiming the same letter twice in a test is one wish
    /// that is repeated.
    /// </summary>
    static Task<MailClaimResponse> Claim(OneAccount account, string id) => account.ClaimLetter(id, "claim:" + id);
}
