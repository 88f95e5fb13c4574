/// <summary>
/// What an account begins with, what a run costs, and how much can be found at most. The server keeps to it.
/// </summary>
[Folder("economy")]
public sealed class Economy : ContentRecord, IChecked
{
    public const string ResourceName = "economy";

    /// <summary>
    /// How many of each item, by the names that the game sends. The dictionaries below use the same names.
    /// </summary>
    public Dictionary<string, int> newAccount = [];
    public List<PlayerType> firstHeroes = [];
    public HeroPrices heroes = new();

    /// <summary>Players who have fewer keys when a day begins are given as many as this.</summary>
    public Dictionary<string, int> dailyKeys = [];

    /// <summary>
    /// How many stages a player must have cleared before a day brings these keys. Until then, what they open is still
    /// far away.
    /// </summary>
    public Dictionary<string, int> dailyKeysFromStage = [];
    public StaminaRules stamina = new();

    /// <summary>In star gems, for reviving a hero where he fell.</summary>
    public int revivePrice = 90;

    /// <summary>In star gems, for another name. The first one is free.</summary>
    public int displayNamePrice = 100;

    /// <summary>In star gems, for a while in which heroes are faster.</summary>
    public int speedBoostPrice = 90;

    /// <summary>0.1 for a tenth faster.</summary>
    public float speedBoost = 0.1f,
        speedBoostSeconds = 600;

    /// <summary>How many a player can have for nothing or an advertisement, and how many for star gems.</summary>
    public int freeSpeedBoostsADay = 2,
        paidSpeedBoostsADay = 4;

    /// <summary>How long timed chocolate keeps.</summary>
    public int chocolateDays = 7;

    /// <summary>How many equipment fragments make a box of the same grade.</summary>
    public int fragmentsForBox = 10;

    /// <summary>Nobody can clear a floor faster than this, so the server doesn't believe a run that did.</summary>
    public float fastestFloorSeconds = 3;

    /// <summary>How long a device may play offline and still have everything counted.</summary>
    public int longestOfflineDays = 7;

    /// <summary>Modes that aren't here cost nothing.</summary>
    public List<ModeEntry> modeEntries = [];
    public List<ClassicCheckpoint> classicCheckpoints = [];
    public int eventAdEntriesADay = 1;
    public int adRevivesADay = 50;

    /// <summary>
    /// The most permanent levels that an account can have, all stats together. Only the karma shop's first lesson sells
    /// them.
    /// </summary>
    public int permanentLevels = 50;

    /// <summary>The goods that are bought for star gems.</summary>
    public List<ShopGood> shop = [];
    public List<Membership> memberships = [];
    public StoreRules store = new();

    /// <summary>What everybody may take once a day.</summary>
    public int dailyStarGems = 10,
        dailyAccelerationTickets = 1;

    /// <summary>In star gems, for one more acceleration ticket, and how many are sold a day.</summary>
    public int accelerationTicketPrice = 50,
        accelerationTicketsADay = 3;

    /// <summary>The free box: so often a day, and how long it rests in between.</summary>
    public int freeBoxesADay = 3;
    public float freeBoxRestHours = 6;

    /// <summary>Letters that an account keeps, and how long those that were claimed lie there.</summary>
    public int lettersKept = 100,
        readLetterDays = 7;

    /// <summary>The first rule that fits decides. A gain that fits none is refused.</summary>
    public List<GainRule> gains = [];

    public void Check(ContentCheck check)
    {
        check.That(stamina.runCost > 0, stamina.runCost, name: nameof(stamina));
        if (
            stamina.stakes is not [{ times: 1, fromStage: 0, isForMembers: false }, ..]
            || stamina.stakes.Zip(stamina.stakes.Skip(1)).Any(static two => two.First.times >= two.Second.times)
        )
            check.Mistake("the first stake is a single one for everybody, and each other is higher", nameof(stamina));
        check.That(revivePrice > 0, revivePrice);
        check.That(displayNamePrice > 0, displayNamePrice);
        check.That(speedBoostPrice > 0, speedBoostPrice);
        check.That(accelerationTicketPrice > 0, accelerationTicketPrice);
        foreach (List<int> prices in new[] { heroes.breakthroughs, heroes.breakthroughsOfManyStars })
            check.That(prices.Count == HeroPrices.MostBreakthroughs, prices.Count, name: nameof(heroes));
        check.That(store.price > 0, store.price, name: nameof(store));
        check.That(stamina.secondsForOne > 0, stamina.secondsForOne, name: nameof(stamina));
        check.That(fragmentsForBox > 0, fragmentsForBox);
        check.That(fastestFloorSeconds > 0, fastestFloorSeconds);
        for (int i = 0; i < shop.Count; i++)
            if (shop[i].gems is < 1 or > int.MaxValue / ShopGood.MostAtOnce)
                check.Mistake($"{shop[i].item} can't cost {shop[i].gems} star gems", nameof(shop), i);
        CheckKeys(modeEntries.Select(static entry => entry.key), nameof(modeEntries));
        CheckKeys(dailyKeys.Keys, nameof(dailyKeys));
        CheckKeys(dailyKeysFromStage.Keys, nameof(dailyKeysFromStage));

        void CheckKeys(IEnumerable<string> names, string field)
        {
            foreach (string name in names)
                if (!AccountItems.In(ItemPlace.Keys).Any(key => key.Name == name))
                    check.Mistake($"there is no key \"{name}\"", field);
        }
    }
}
