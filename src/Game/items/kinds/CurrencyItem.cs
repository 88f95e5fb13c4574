using System.Globalization;
using Engine;

/// <summary>Money, and whatever else is counted instead of used.</summary>
public sealed class CurrencyItem : Item
{
    public CurrencyType currencyType;
    public int amount = 1;

    /// <summary>What a coin is worth, however many lie in the pile.</summary>
    public int gold;

    /// <summary>The find was paid when its rock broke.</summary>
    bool _isOfMine,
        _isCounted;

    /// <summary>Whatever still lies in the mine is counted before its floor goes.</summary>
    public static void FlushPendingHiddenMineFloorLootReports()
    {
        foreach (ItemEntity lying in GameManager.Instance.CurrentRoom?.SpawnedTrackedItems ?? [])
            (lying.thisItemData as CurrencyItem)?.CountInMine();
    }

    /// <summary>A find of that size, to be seen and to be counted by the mine.</summary>
    public CurrencyItem AsFoundInMine(int found)
    {
        var seen = (CurrencyItem)MemberwiseClone();
        seen.amount = found;
        seen.autoMagnetOnDrop = true;
        seen.magnetGateId = null;
        seen._isOfMine = true;
        seen._isCounted = false;
        return seen;
    }

    protected override void Take(Pickup found)
    {
        ItemManager bag = ItemManager.Instance;
        base.Take(found);
        if (_isOfMine)
        {
            CountInMine();
            return;
        }
        if (found.By is Player && FirstRuns.AreNow)
            Game.Own<FirstNotes>().Tell(this);
        int paid = amount * found.Times;
        switch (currencyType)
        {
            // Shards of stones have no type of their own.
            case CurrencyType.GoldCoin when itemID != (int)ItemIDType.StoneShard:
                bag.AddGold(gold * found.Times);
                break;
            case CurrencyType.SilverCoin:
                bag.AddGold(paid);
                break;
            case CurrencyType.Key:
                bag.AddKeys(paid);
                break;
            case CurrencyType.Pickaxe:
                bag.AddPickaxes(paid);
                break;
            case CurrencyType.EventCoin:
                ShellCollectEventService
                    .Instance.GrantMonsterDropAsync(
                        paid,
                        ShellCollectEventService.BuildMonsterDropIdempotencyKey(found.LootObjectKey, found.SpawnSeq),
                        CancellationToken.None
                    )
                    .Watch("counting a shell");
                break;
            // Without a name it could be given twice.
            case var _ when found is { SpawnSeq: < 1, LootObjectKey: "" }:
                Log.Error($"[items] {Name} belongs to the account, but nothing says which one was taken");
                break;
            default:
                Game.Own<FoundThings>().Give((ItemIDType)itemID, paid, "Pickup_" + Name, NameOf(paid, found));
                break;
        }
    }

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        check.That(
            currencyType != CurrencyType.GoldCoin || (ItemIDType)itemID is ItemIDType.GoldCoin or ItemIDType.StoneShard,
            currencyType
        );
    }

    /// <summary>Once, and as much as was paid, however much more a pick-up brings elsewhere.</summary>
    void CountInMine()
    {
        if (!_isOfMine || _isCounted)
            return;
        _isCounted = true;
        if ((ItemIDType)itemID == ItemIDType.StoneShard)
            HiddenMineLocalState.AddFloorStoneShard(amount);
        else
            HiddenMineLocalState.AddFloorGrindstone(amount);
    }

    /// <summary>The same when the run is continued from before it was taken.</summary>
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
