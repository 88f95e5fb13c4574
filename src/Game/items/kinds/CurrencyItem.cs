using System.Globalization;
using Engine;

/// <summary>Money, and all other items that are only counted.</summary>
public sealed class CurrencyItem : Item
{
    const float PurseSeconds = 0.3f;

    public CurrencyType currencyType;
    public int amount = 1;

    /// <summary>The worth of a gold coin, whatever <see cref="amount"/> says.</summary>
    public int gold;

    /// <summary>Whether this only shows a find of the mine, which was already paid when its rock broke.</summary>
    bool _isOfMine;
    bool _isCounted;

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
        check.That(
            currencyType != CurrencyType.GoldCoin || (ItemIDType)itemID is ItemIDType.GoldCoin or ItemIDType.StoneShard,
            currencyType
        );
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

    /// <summary>Adds the money to the purse of the run, or to the account that it belongs to.</summary>
    void Pay(Pickup found)
    {
        ItemManager bag = ItemManager.Instance;
        int paid = amount * found.Times;
        switch (currencyType)
        {
            // Shards of stones have this type too, since there is none for them.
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
            // Nothing tells this gift from another one, so the account could get it twice.
            case var _ when found is { SpawnSeq: < 1, LootObjectKey: "" }:
                Log.Error($"[items] {Name} belongs to the account, but nothing says which one was taken");
                break;
            default:
                Game.Own<FoundThings>().Give((ItemIDType)itemID, paid, "Pickup_" + Name, NameOf(paid, found));
                break;
        }
    }

    /// <summary>Counts a find once, and exactly as much as was paid.</summary>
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
