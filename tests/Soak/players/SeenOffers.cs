/// <summary>Counts which blessings and cards were offered in whole runs, and finds those that never came.</summary>
sealed class SeenOffers
{
    /// <summary>
    /// Holds one key for each counted offer, in two forms: run, floor and item id for blessings, or
    /// run and offer key for cards. Because of it Note may be called after each room of the same
    /// run without counting anything twice.
    /// </summary>
    readonly HashSet<string> _noted = [];

    public Tally Blessings { get; } = new();
    public Tally Gains { get; } = new();
    public Tally Curses { get; } = new();

    /// <summary>Counts what the run has offered until now, each offer once.</summary>
    public void Note(SaveLoadDataManager save)
    {
        // An altar offer without a blessing yields id 0. Only ids that belong to a Bless get a
        // key, and one that comes twice on a floor, say at an altar and in a shop, counts once.
        foreach (RoomMinimalSave record in save.Progress.rooms)
        foreach (
            int id in record
                .altarBlessOffers.Select(offer => offer.blessing?.itemId ?? 0)
                .Concat(record.chestBlessCommitItemIds)
                .Concat(record.zerizShops.SelectMany(shop => shop.itemIds))
        )
            if (
                DataManager.Instance.ItemDB.GetItemByID(id) is Bless bless
                && _noted.Add($"{save.ActiveRun.runId} {record.floorIndex} {id}")
            )
                Blessings.Add(bless.Name);
        // The key covers the whole offer, so its cards need no keys of their own.
        foreach (KarmaOfferSnapshotData offer in save.ActiveRun.karmaOfferSnapshots)
            if (_noted.Add($"{save.ActiveRun.runId} {offer.offerKey}"))
                foreach (KarmaOfferCardSnapshotData card in offer.cards)
                {
                    Gains.Add(card.positiveEffectId);
                    Curses.Add(card.negativeEffectId);
                    if (DataManager.Instance.ItemDB.GetItemByID(card.rewardBlessItemId) is Bless bless)
                        Blessings.Add(bless.Name);
                }
    }

    public IEnumerable<string> MissingBlessings(Content content) =>
        content.All<Bless>().Select(one => one.Name).Where(name => !Blessings.ContainsKey(name));

    /// <summary>
    /// Retired effects are left out, since their absence is no finding.
    /// </summary>
    public IEnumerable<string> MissingGains(Content content) =>
        content
            .All<KarmaPositiveEffect>()
            .Where(one => !one.isRetired && !Gains.ContainsKey(one.EffectId))
            .Select(one => one.EffectId);

    public IEnumerable<string> MissingCurses(Content content) =>
        content.All<KarmaNegativeEffect>().Select(one => one.EffectId).Where(id => !Curses.ContainsKey(id));
}
