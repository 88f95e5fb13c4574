/*
 * Unlocks heroes, raises them and gives them skins, and keeps the result in the account's
 * RaisedHeroes. Win, Raise, Dress and Redeem work alike: Find turns the requested number into a
 * hero's content record, the checks follow, then the payment is taken, and only then is
 * RaisedHeroes changed. A request that fails a check or can't be paid for returns an error code
 * before anything is recorded there. The successful ones end in Get, which builds the whole state
 * anew from the content, the inventory and RaisedHeroes.
 */
namespace Server;

/// <summary>
/// The heroes that the account has unlocked, their breakthroughs and their skins. Every accepted answer contains all of
/// it.
/// </summary>
static class Heroes
{
    /// <summary>
    /// TooFewTickets answers both a purchase that costs too many skin tickets and a missing ticket
    /// for one particular skin.
    /// </summary>
    const string TooFewFragments = "ERR_NOT_ENOUGH_FRAGMENTS",
        TooFewTickets = "ERR_NOT_ENOUGH_SKIN_TICKET";
    const string NotKnown = "ERR_INVALID_CHARACTER",
        NotWon = "ERR_CHARACTER_LOCKED",
        Highest = "ERR_MAX_BREAKTHROUGH",
        NotForSale = "ERR_SKIN_NOT_FOR_SALE",
        IsOwned = "ERR_SKIN_OWNED";

    /// <summary>How many breakthroughs the hero has.</summary>
    public static int LevelOf(Account account, PlayerType hero) =>
        account.Get<RaisedHeroes>().levels.GetValueOrDefault($"{hero}");

    /// <summary>
    /// The heroes in firstHeroes count as unlocked without a stored entry. For the others the key
    /// alone decides, not its value, since a hero without breakthroughs is stored with 0.
    /// </summary>
    public static bool IsWon(Account account, PlayerType hero) =>
        account.Economy.firstHeroes.Contains(hero) || account.Get<RaisedHeroes>().levels.ContainsKey($"{hero}");

    /// <summary>Whether the player owns this skin. Number 0 is the hero's own and always allowed.</summary>
    public static bool HasLook(Account account, PlayerType hero, int look) =>
        look == 0 || LooksOf(account, hero).Contains(look);

    /// <summary>
    /// Lists only unlocked heroes that have a content record, ordered by their enum value. Skin 0
    /// is put in front here because LooksOf doesn't contain it.
    /// </summary>
    [Function("gameCharactersGetAuthority")]
    static CharactersAuthorityResponse Get(Account account) =>
        new()
        {
            ok = true,
            fragments = HeroFragments.Tell(account),
            commonFragments = [],
            skinTicket = Rewards.CountOf(account, ItemIDType.SkinTicket),
            characterProgress =
            [
                .. account
                    .Content.All<HeroForSale>()
                    .Select(static hero => hero.playerType)
                    .Where(hero => IsWon(account, hero))
                    .Order()
                    .Select(hero => new CharacterProgressEntryFb
                    {
                        type = (int)hero,
                        isUnlocked = true,
                        breakthroughLevel = LevelOf(account, hero),
                        unlockedSkinIndices = [0, .. LooksOf(account, hero)],
                    }),
            ],
        };

    /// <summary>Unlocks a hero. It costs nothing if the player has the hero already.</summary>
    [Function("gameCharactersUnlock", Again = nameof(Get))]
    static CharactersAuthorityResponse Win(Account account, CharactersTypeRequest asked)
    {
        if (Find(account, asked.characterType) is not { } hero)
            return new() { error = NotKnown };
        if (IsWon(account, hero.playerType))
            return Get(account);
        int price = account.Economy.heroes.OfWinning(hero.starGrade);
        if (!Rewards.TryTake(account, HeroFragments.ItemOf(hero.playerType), price, "hero"))
            return new() { error = TooFewFragments };
        // This entry is what makes IsWon true from now on, so the 0 must be stored although
        // LevelOf would return 0 without it.
        account.Get<RaisedHeroes>().levels[$"{hero.playerType}"] = 0;
        return Get(account);
    }

    [Function("gameCharactersBreakthrough", Again = nameof(Get))]
    static CharactersAuthorityResponse Raise(Account account, CharactersTypeRequest asked)
    {
        if (Find(account, asked.characterType) is not { } hero)
            return new() { error = NotKnown };
        if (!IsWon(account, hero.playerType))
            return new() { error = NotWon };
        HeroPrices prices = account.Economy.heroes;
        int level = LevelOf(account, hero.playerType);
        if (level >= HeroPrices.MostBreakthroughs)
            return new() { error = Highest };
        // The price is looked up by the level before the breakthrough: a hero at level 2 pays the
        // price for 2 and is then stored with 3.
        int price = prices.OfBreakthrough(hero.starGrade, level);
        if (!Rewards.TryTake(account, HeroFragments.ItemOf(hero.playerType), price, "breakthrough"))
            return new() { error = TooFewFragments };
        // For one of the firstHeroes, this may create the entry, as LevelOf reads a missing one as
        // 0.
        account.Get<RaisedHeroes>().levels[$"{hero.playerType}"] = level + 1;
        return Get(account);
    }

    /// <summary>Buys a skin. It costs nothing if the player has it already.</summary>
    [Function("charactersPurchaseSkin", Again = nameof(Get))]
    static CharactersAuthorityResponse Dress(Account account, CharactersPurchaseSkinRequest asked)
    {
        if (Find(account, asked.characterType) is not { } hero)
            return new() { error = NotKnown };
        if (!IsWon(account, hero.playerType))
            return new() { error = NotWon };
        // Checked before the sale, so that a skin the player owns is still accepted when it can no
        // longer be bought.
        if (LooksOf(account, hero.playerType).Contains(asked.skinIndex))
            return Get(account);
        // Skin 1 is at position 0 of the list. Numbers outside the list, including 0, which
        // becomes -1, give null, and null fails the pattern just as a disabled skin does.
        if (hero.skins.ElementAtOrDefault(asked.skinIndex - 1) is not { purchaseDisabled: false } look)
            return new() { error = NotForSale };
        // The count must be compared first, since Inventory.Add doesn't refuse a shortfall: it
        // would just remove the entry.
        if (Rewards.CountOf(account, ItemIDType.SkinTicket) < look.unlockPrice)
            return new() { error = TooFewTickets };
        Inventory.Of(account).Add(ItemIDType.SkinTicket, -look.unlockPrice);
        account.Get<RaisedHeroes>().AddLook(hero.playerType, asked.skinIndex);
        return Get(account);
    }

    /// <summary>
    /// Exchanges a ticket for the one skin that it is valid for. If the player has the skin already, the ticket isn't
    /// used.
    /// </summary>
    [Function("charactersUnlockSkinWithTicket", Again = nameof(Get))]
    static CharactersAuthorityResponse Redeem(Account account, CharactersUnlockSkinWithTicketRequest asked)
    {
        if (Find(account, asked.characterType) is not { } hero)
            return new() { error = NotKnown };
        if (!IsWon(account, hero.playerType))
            return new() { error = NotWon };
        // Hero, skin and ticket name must all match one configured ticket, so a ticket can't be
        // exchanged for a different skin.
        LookTicket? ticket = account.Economy.heroes.tickets.Find(ticket =>
            ticket.hero == hero.playerType
            && ticket.look == asked.skinIndex
            && Rewards.NameOf(ticket.ticket) == asked.ticketItemId
        );
        if (ticket is null)
            return new() { error = NotForSale };
        // Must stay ahead of TryTake, or the ticket would be spent on a skin that is already
        // there.
        if (LooksOf(account, hero.playerType).Contains(ticket.look))
            return new() { error = IsOwned };
        if (!Rewards.TryTake(account, ticket.ticket, 1, "look"))
            return new() { error = TooFewTickets };
        account.Get<RaisedHeroes>().AddLook(hero.playerType, ticket.look);
        return Get(account);
    }

    static HeroForSale? Find(Account account, int type) =>
        account.Content.All<HeroForSale>().FirstOrDefault(hero => (int)hero.playerType == type);

    /// <summary>
    /// Returns the stored list itself, or a new empty one that isn't stored. Add skins through
    /// AddLook, since changes to the empty list would be lost.
    /// </summary>
    static List<int> LooksOf(Account account, PlayerType hero) =>
        account.Get<RaisedHeroes>().looks.GetValueOrDefault($"{hero}") ?? [];
}

/// <summary>The stored heroes of an account, by their names.</summary>
sealed class RaisedHeroes
{
    /// <summary>The breakthroughs of each unlocked hero; 0 if there are none yet.</summary>
    public Dictionary<string, int> levels = [];

    /// <summary>The skins that were unlocked for each hero, in ascending order.</summary>
    public Dictionary<string, List<int>> looks = [];

    /// <summary>
    /// Doesn't look for duplicates; callers check LooksOf first.
    /// </summary>
    public void AddLook(PlayerType hero, int look)
    {
        // Builds a new list and sorts it to keep the ascending order: 1 and 4 with 2 added become
        // 1, 4, 2 and then 1, 2, 4.
        List<int> own = [.. looks.GetValueOrDefault($"{hero}") ?? [], look];
        own.Sort();
        looks[$"{hero}"] = own;
    }
}
