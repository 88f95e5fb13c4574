/*
 * Checks how heroes are won, improved and dressed, and that each step costs its price once. An
 * account starts with a known stock of pieces and tickets, asks one of the character functions,
 * and the answer is compared as a whole: Tell turns it into one line with heroes, lamps, looks and
 * what is left. AskForArcher sends the requests for the hero that most tests use. Repetitions are
 * tried both with the same key and with a new one, since the server has to recognise either. Other
 * tests cover pieces that are stored under several spellings.
 */
using Server;
using Xunit;

/// <summary>What the server grants, and what it refuses.</summary>
public sealed class HeroesTests
{
    [Fact]
    public async Task Fragments_win_a_hero_once()
    {
        await using OneAccount account = await StartForArcher();
        // Warrior and Mage are there from the beginning, without lamps and with look 0 alone.
        Assert.Equal(
            "Warrior 0 [0], Mage 0 [0]; 251 pieces, 12 tickets",
            Tell(await account.Ask<CharactersAuthorityResponse>("gameCharactersGetAuthority"))
        );
        Assert.Equal(
            "Warrior 0 [0], Mage 0 [0], Archer 0 [0]; 241 pieces, 12 tickets",
            Tell(await AskForArcher(account, "gameCharactersUnlock", "a"))
        );
        // The same press again, and one for somebody who is there already.
        CharactersAuthorityResponse again = await AskForArcher(account, "gameCharactersUnlock", "a");
        Assert.Equal((true, 241), (again.idempotent, again.fragments.fragmentLuen));
        // A new key makes this a new wish, but the hero is there already, so the price of 10 isn't
        // taken again.
        Assert.Equal(241, (await AskForArcher(account, "gameCharactersUnlock", "b")).fragments.fragmentLuen);
    }

    [Fact]
    public async Task More_fragments_light_the_five_lamps_of_a_hero()
    {
        await using OneAccount account = await StartForArcher();
        Assert.Equal("ERR_CHARACTER_LOCKED", (await AskForArcher(account, "gameCharactersBreakthrough")).error);
        CharactersAuthorityResponse now = await AskForArcher(account, "gameCharactersUnlock", "win");
        int left = now.fragments.fragmentLuen;
        // The prices add up to 240. Of 251 pieces 10 go for the hero himself, so the fifth lamp
        // leaves exactly 1.
        foreach (int price in (int[])[10, 30, 50, 50, 100])
        {
            left -= price;
            // What is left falls with every lamp, so it gives each press a different key: 231,
            // 201, 151, 101 and 1. With a key used twice the second lamp would count as a
            // repetition.
            now = await AskForArcher(account, "gameCharactersBreakthrough", $"{left}");
            Assert.Equal(left, now.fragments.fragmentLuen);
        }
        Assert.Equal("Warrior 0 [0], Mage 0 [0], Archer 5 [0]; 1 pieces, 12 tickets", Tell(now));
        Assert.Equal("ERR_MAX_BREAKTHROUGH", (await AskForArcher(account, "gameCharactersBreakthrough")).error);
    }

    [Fact]
    public async Task Ten_tickets_buy_a_look_once()
    {
        await using OneAccount account = await StartForArcher();
        Assert.Equal("ERR_CHARACTER_LOCKED", (await Dress(1)).error);
        await AskForArcher(account, "gameCharactersUnlock", "win");
        Assert.Equal("Warrior 0 [0], Mage 0 [0], Archer 0 [0,1]; 241 pieces, 2 tickets", Tell(await Dress(1)));
        // Two tickets wouldn't buy another look, so this passes only because a look he has is
        // recognised before the price is asked.
        Assert.Equal(2, (await Dress(1)).skinTicket);
        // The reason is that the look isn't for sale, not that the tickets are short, though they
        // are: the look is checked first.
        Assert.Equal("ERR_SKIN_NOT_FOR_SALE", (await Dress(2)).error);

        Task<CharactersAuthorityResponse> Dress(int look) =>
            account.Ask<CharactersAuthorityResponse>(
                "charactersPurchaseSkin",
                new CharactersPurchaseSkinRequest { characterType = (int)PlayerType.Archer, skinIndex = look }
            );
    }

    [Theory]
    [InlineData("gameCharactersUnlock", PlayerType.Kaen, "ERR_NOT_ENOUGH_FRAGMENTS")]
    [InlineData("gameCharactersUnlock", PlayerType.Total, "ERR_INVALID_CHARACTER")]
    [InlineData("gameCharactersBreakthrough", PlayerType.Warrior, "ERR_NOT_ENOUGH_FRAGMENTS")]
    [InlineData("charactersPurchaseSkin", PlayerType.Warrior, "ERR_NOT_ENOUGH_SKIN_TICKET")]
    public async Task Whoever_is_refused_keeps_what_he_has(string function, PlayerType hero, string error)
    {
        // Every stock is too small for what the rows ask. The 9 tickets, for instance, are one
        // short of the 10 that a look costs.
        await using OneAccount account = await OneAccount.StartWith(
            new() { item = ItemIDType.FragmentKaen, count = 49 },
            new() { item = ItemIDType.FragmentBronik, count = 9 },
            new() { item = ItemIDType.SkinTicket, count = 9 }
        );
        CharactersAuthorityResponse refused = await account.Ask<CharactersAuthorityResponse>(
            function,
            new CharactersPurchaseSkinRequest
            {
                characterType = (int)hero,
                skinIndex = 1,
                idempotencyKey = "press",
            }
        );
        Assert.Equal((false, error), (refused.ok, refused.error));
        CharactersAuthorityResponse now = await account.Ask<CharactersAuthorityResponse>("gameCharactersGetAuthority");
        // The stocks are unchanged, and two heroes means that none was added to Warrior and Mage.
        Assert.Equal(
            (49, 9, 9, 2),
            (now.fragments.fragmentKaen, now.fragments.fragmentBronik, now.skinTicket, now.characterProgress.Count)
        );
    }

    [Fact]
    public async Task Pieces_of_a_hero_are_one_heap_however_they_are_spelled()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        // Four spellings with 2 pieces each make 8. One is used under yet another call, and a
        // single entry with 7 has to remain.
        foreach (string name in (string[])["fragment_bronik", "fragmentBronik", "fragmentbronik", "FragmentBronik"])
            await account.Find(name, 2, "tryout");
        InventoryResponse left = await account.Ask<InventoryResponse>(
            "inventoryConsumeItems",
            new InventoryConsumeRequest
            {
                consumes = [new() { itemId = "fragment_bronik", count = 1 }],
                reason = "tryout",
                idempotencyKey = "used",
            }
        );
        Assert.Equal(
            ["fragmentbronik 7"],
            left.entries.Where(static item => item.itemId.Contains("ronik", StringComparison.Ordinal))
                .Select(static item => $"{item.itemId} {item.count}")
        );
    }

    [Fact]
    public async Task Pieces_that_an_earlier_version_kept_under_any_spelling_still_win_a_hero()
    {
        // Declared before the account and therefore disposed after it, when the server no longer
        // uses the database file.
        using var folder = new TestFolder();
        string file = folder["accounts.db"];
        await using OneAccount account = await OneAccount.Start(file);
        // Opens the server's own database a second time to write an inventory that no request
        // would produce. The account has to exist first, as the entry is stored under its uid.
        using (IAccountStore store = new SqliteStore(file, TimeSpan.FromSeconds(5), static (_, _) => { }))
            await store.Change(account.Player.Identity.uid, static entries =>
            {
                entries.Put(
                    nameof(Inventory),
                    """
                    {"items":{"fragmentluen":1,"FragmentLuen":2,"Fragment_luen":3,"FRAGMENTLUEN":4,"fragment_luen":5,
                    "common_reward_v2|character|2010|fragmentLuen||":6,"fragmentNiv":7,
                    "common_reward_v2|character|2045|fragmentNiv||":8,"skin_ticket":9}}
                    """
                );
                return true;
            });
        CharactersAuthorityResponse now = await account.Ask<CharactersAuthorityResponse>("gameCharactersGetAuthority");
        // The six heaps for Luen hold 1 + 2 + 3 + 4 + 5 + 6 = 21 and the two for Niv 7 + 8 = 15,
        // with the long reward names counted in.
        Assert.Equal((21, 15, 9), (now.fragments.fragmentLuen, now.fragments.fragmentNiv, now.skinTicket));
        now = await account.Ask<CharactersAuthorityResponse>(
            "gameCharactersUnlock",
            new CharactersTypeRequest { characterType = (int)PlayerType.Archer, idempotencyKey = "win" }
        );
        // The hero costs 10, more than any one of the six heaps held, so the price has to come
        // from their sum: 21 - 10 = 11.
        Assert.Equal((true, 11), (now.ok, now.fragments.fragmentLuen));
    }

    [Fact]
    public async Task A_ticket_for_one_look_is_taken_once()
    {
        await using OneAccount account = await OneAccount.StartWith(
            new Gift { item = ItemIDType.TicketSunnyBeachBelpa, count = 2 }
        );
        // This ticket is good for look 2 alone, and asking for another must not use it up.
        Assert.Equal("ERR_SKIN_NOT_FOR_SALE", (await Redeem(1)).error);
        // The line ends with 0 tickets because Tell counts the general skin tickets and not the
        // ones for a single look.
        Assert.Equal("Warrior 0 [0], Mage 0 [0,2]; 0 pieces, 0 tickets", Tell(await Redeem(2)));
        Assert.Equal("ERR_SKIN_OWNED", (await Redeem(2)).error);
        // Of the 2 tickets one paid for the look, and the two refusals took none.
        Assert.Equal(
            1,
            (await account.Bag()).entries.Find(static item => item.itemId == "ticket_sunny_beach_belpa")?.count
        );

        // The key is new each time, so the second request for look 2 is refused because he has it,
        // not answered as a repetition.
        Task<CharactersAuthorityResponse> Redeem(int look) =>
            account.Ask<CharactersAuthorityResponse>(
                "charactersUnlockSkinWithTicket",
                new CharactersUnlockSkinWithTicketRequest
                {
                    characterType = (int)PlayerType.Mage,
                    skinIndex = look,
                    ticketItemId = "ticket_sunny_beach_belpa",
                    idempotencyKey = $"{Guid.NewGuid()}",
                }
            );
    }

    /// <summary>
    /// The stock covers the dearest test and leaves a remainder that shows wrong prices: 251 is 10
    /// for the hero, 240 for five lamps and 1 over, and 12 is one look and 2 over.
    /// </summary>
    static Task<OneAccount> StartForArcher() =>
        OneAccount.StartWith(
            new() { item = ItemIDType.FragmentLuen, count = 251 },
            new() { item = ItemIDType.SkinTicket, count = 12 }
        );

    static Task<CharactersAuthorityResponse> AskForArcher(OneAccount account, string function, string key = "") =>
        account.Ask<CharactersAuthorityResponse>(
            function,
            new CharactersTypeRequest { characterType = (int)PlayerType.Archer, idempotencyKey = key }
        );

    /// <summary>Each hero with the lamps that are lit and the looks that he has, and what is left to spend.</summary>
    static string Tell(CharactersAuthorityResponse answer) =>
        string.Join(", ", answer.characterProgress.Select(Tell))
        + $"; {answer.fragments.fragmentLuen} pieces, {answer.skinTicket} tickets";

    /// <summary>
    /// The cast turns the number into the hero's name. An Archer with five lamps and his first look
    /// reads "Archer 5 [0]".
    /// </summary>
    static string Tell(CharacterProgressEntryFb hero) =>
        $"{(PlayerType)hero.type} {hero.breakthroughLevel} [{string.Join(',', hero.unlockedSkinIndices)}]";
}
