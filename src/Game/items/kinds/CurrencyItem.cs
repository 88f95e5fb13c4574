using System.Globalization;
using Engine;

/// <summary>Money, and all other things that are only counted, wherever they lie (<see cref="ThingPlaces"/>).</summary>
public sealed class CurrencyItem : Item
{
    const float PurseSeconds = 0.3f;

    /// <summary>
    /// Only a part of the names by which the server knows finds, which mustn't change while runs go on. New things need
    /// none.
    /// </summary>
    public CurrencyType currencyType;
    public int amount = 1;

    /// <summary>The worth of a gold coin, whatever <see cref="amount"/> says.</summary>
    public int gold;

    /// <summary>Whether this only shows a find of the mine, which was already paid when its rock broke.</summary>
    bool _isOfMine;
    bool _isCounted;

    ItemIDType Thing => (ItemIDType)itemID;

    /// <summary>Counts all finds that still lie in the mine, before the hero leaves its floor.</summary>
    public static void FlushPendingHiddenMineFloorLootReports()
    {
        foreach (ItemEntity lying in GameManager.Instance.CurrentRoom?.SpawnedTrackedItems ?? [])
            (lying.thisItemData as CurrencyItem)?.CountInMine();
    }

    /// <summary>
    /// A copy that lies in the mine for the player to see. Taking it pays nothing and only counts the find.
    /// </summary>
    public CurrencyItem AsFoundInMine(int found)
    {
        var seen = (CurrencyItem)MemberwiseClone();
        seen.amount = found;
        seen.autoMagnetOnDrop = true;
        seen.magnetGateId = null;
        seen._isOfMine = true;
        return seen;
    }

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        // Keys to modes, and what is good for a time or for a pass, come only from the server.
        bool canBeFound =
            Thing == ItemIDType.SilverCoin
            || AccountItems.Of(Thing) is { Place: not (ItemPlace.Keys or ItemPlace.Batches or ItemPlace.Pass) };
        check.That(canBeFound, itemID);
    }

    protected override void Take(Pickup found)
    {
        base.Take(found);
        if (_isOfMine)
        {
            CountInMine();
            return;
        }
        if (FirstRuns.AreNow)
            Game.Own<FirstNotes>().Tell(this);
        // The tutorial hides the purse at first. It appears with the first find: shown later, it would hold money that
        // seems to come from nowhere.
        if (TutorialManager.IsTutorialStage)
            FixedCanvasManager.InstanceOrNone?.FadeCurrencyTo(1, PurseSeconds);
        Pay(found);
    }

    /// <summary>Adds the find to what the hero carries, or to the account that it belongs to.</summary>
    void Pay(Pickup found)
    {
        int paid = (Thing == ItemIDType.GoldCoin ? gold : amount) * found.Times;
        string reason = "Pickup_" + Name;
        if (ThingPlaces.Of(Thing) is HeroPocket pocket)
            pocket.TryChangeAtOnce(Thing, paid, reason, key: null);
        // Nothing tells this gift from another one, so the account could get it twice.
        else if (found is { SpawnSeq: < 1, LootObjectKey: "" })
            Log.Error($"[items] {Name} belongs to the account, but nothing says which one was taken");
        else if (Game.Own<FoundThings>().Give(Thing, paid, reason, NameOf(paid, found)))
            RunFinds.Note(Thing, paid);
    }

    /// <summary>Counts a find once, and exactly as much as was paid.</summary>
    void CountInMine()
    {
        if (!_isOfMine || _isCounted)
            return;
        _isCounted = true;
        if (Thing == ItemIDType.StoneShard)
            HiddenMineLocalState.AddFloorStoneShard(amount);
        else
            HiddenMineLocalState.AddFloorGrindstone(amount);
    }

    /// <summary>
    /// Identifies the gift for the account. The result is the same if the run is continued from before the item was
    /// taken, so the account gets the gift once.
    /// </summary>
    string NameOf(int paid, Pickup found)
    {
        string run = SaveLoadDataManager.Instance.ActiveRun.runId;
        string which =
            found.LootObjectKey.Length > 0
                ? "obj:" + found.LootObjectKey
                : "seq:" + found.SpawnSeq.ToString(CultureInfo.InvariantCulture);
        return string.Create(
            CultureInfo.InvariantCulture,
            $"pickup:{(run.Length == 0 ? "no_run" : run)}:{itemID}:{currencyType}:{paid}:{which}"
        );
    }
}
