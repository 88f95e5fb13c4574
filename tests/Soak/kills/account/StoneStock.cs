/*
 * Keeps a picture of the player's stones and shards and holds it against a later one. Begin takes
 * the picture, Find and Keep count new stones during the game, and Compare checks the device
 * against the server and the server against the picture, allowing for paid rolls, broken stones
 * and promotions. It then takes a new picture, so the paid rolls have to be forgotten before the
 * next game adds its own.
 */
using System.Globalization;
using OutGame.Backend;

/// <summary>
/// The stones and shards that a player had when he began to play. After a restart it tells what of them isn't accounted
/// for.
/// </summary>
/// <param name="rolls">Knows which rolls he has paid since then.</param>
sealed class StoneStock(StoneRolls rolls, Tally done)
{
    Dictionary<string, StoneEntryFb> _known = [];

    /// <summary>How many stones he has found since then, and how many of them are surely on the disk.</summary>
    int _found,
        _kept;

    public int Stones => _known.Count;
    public int Shards { get; private set; }

    public bool Knows(string id) => _known.ContainsKey(id);

    /// <summary>Counts a stone that he has just found.</summary>
    public void Find() => _found++;

    /// <summary>All stones that he has found are on the disk now.</summary>
    public void Keep() => _kept = _found;

    /// <summary>Begins with what there is now.</summary>
    public void Begin(GameDriver driver) => Begin(driver, Ask(driver));

    /// <summary>Compares what there is now with what there was, and begins with it.</summary>
    /// <returns>What is wrong.</returns>
    public List<string> Compare(GameDriver driver, StoneManager stones)
    {
        List<string> wrong = [];
        // Asked only once, so the new beginning is the very state that was checked.
        List<StoneEntryFb> told = Ask(driver);
        string here = OnDevice(stones),
            there = OnServer(told);
        if (here != there)
            wrong.Add($"the device has\n{here}\nand the server\n{there}");
        StoneBag worth = driver.Content.Get<StoneBag>(StoneBag.ResourceName);
        // The expected shards are the old ones less the paid rolls, plus the worth of each stone
        // that is gone. With 5000 shards, two rolls at 30 and a broken stone worth 100, that makes
        // 5040. A promotion changes nothing in this sum.
        int shards = Shards - rolls.Paid.Sum(static roll => roll.price);
        foreach ((string id, StoneEntryFb before) in _known)
            if (told.Find(stone => stone.instanceId == id) is { } stone)
                CompareOne(before, stone, wrong);
            else
            {
                shards += worth.ShardsOf((ItemRarity)before.rarity);
                done.Add("broken");
            }
        int added = told.Count(stone => !Knows(stone.instanceId));
        done.AddMany("found", added);
        done.AddMany("paid", rolls.Paid.Count);
        // Without a call of Keep the lower bound is 0: of 3 stones found before a power cut, 0 to
        // 3 may have come. After Keep it must be exactly 3.
        if (added < _kept || added > _found)
            wrong.Add($"{_found} stones were found, {_kept} of them were on the disk, and {added} came");
        // Replaces the old stones, shards and counts, so all that needs them stands above. From
        // here on Shards is the present number and the local shards the expected one.
        Begin(driver, told);
        if (Shards != shards)
            wrong.Add($"there should be {shards} shards, and there are {Shards}");
        return wrong;
    }

    static List<StoneEntryFb> Ask(GameDriver driver) =>
        driver.Ask(static ct => BackendClients.Stone.GetStateAsync(ct)).items;

    void Begin(GameDriver driver, List<StoneEntryFb> told)
    {
        // Throws if the server lists the same stone twice.
        _known = told.ToDictionary(static stone => stone.instanceId);
        Shards = driver.Find<SaveLoadDataManager>().Server.stoneShard;
        _found = _kept = 0;
    }

    void CompareOne(StoneEntryFb before, StoneEntryFb now, List<string> wrong)
    {
        string id = now.instanceId;
        if (now.rarity == before.rarity)
        {
            // With an unchanged rarity each paid roll must have raised the count by one: 4 rolls
            // before and 2 paid ones make 6.
            int paid = rolls.Paid.Count(roll => roll.id == id);
            if (now.rerollCount != before.rerollCount + paid)
                wrong.Add($"{id} had {before.rerollCount} rolls and has {now.rerollCount} after {paid} more");
            return;
        }
        done.Add("lifted");
        // A stone may rise by one step only, and gains exactly one option by it. Its rolls aren't
        // compared.
        if (now.rarity != before.rarity + 1 || now.subOptions.Count != before.subOptions.Count + 1)
            wrong.Add($"{id} was lifted from {before.rarity} to {now.rarity} with {now.subOptions.Count} options");
    }

    /// <summary>
    /// Takes the stones in the inventory and those in the slots, leaving out empty slots. Both
    /// lists are sorted by their text, so only the content counts and not the order.
    /// </summary>
    static string OnDevice(StoneManager stones) =>
        string.Join(
            '\n',
            stones
                .Inventory.Concat(stones.EquippedSlots.OfType<StoneInstance>())
                .Select(stone =>
                    Text(
                        stone.InstanceID,
                        stone.CurrentRarity,
                        stones.GetEquipSlotIndex(stone),
                        stone.IsProtected,
                        stone.RerollCount,
                        stone.CopyOptionLocks(),
                        stone.SubOptions.Select(static option => option.value)
                    )
                )
                .Order(StringComparer.Ordinal)
        );

    static string OnServer(List<StoneEntryFb> told) =>
        string.Join(
            '\n',
            told.Select(static stone =>
                    Text(
                        stone.instanceId,
                        (ItemRarity)stone.rarity,
                        stone.equipSlotIndex,
                        stone.isProtected,
                        stone.rerollCount,
                        stone.optionLocks,
                        stone.subOptions.Select(static option => option.value)
                    )
                )
                .Order(StringComparer.Ordinal)
        );

    /// <summary>
    /// Used for both sides, so that equal stones give equal lines, such as "a1 Rare 2 True 3 10 5
    /// 7" for slot 2, protected, 3 rolls, the first of two options locked, and the values 5 and 7.
    /// </summary>
    static string Text(
        string id,
        ItemRarity rarity,
        int slot,
        bool isProtected,
        int rolls,
        IEnumerable<bool> locks,
        IEnumerable<float> values
    ) =>
        string.Create(
            CultureInfo.InvariantCulture,
            $"{id} {rarity} {slot} {isProtected} {rolls} "
                + $"{string.Concat(locks.Select(static isLocked => isLocked ? 1 : 0))} {string.Join(' ', values)}"
        );
}
