using Audio.SFX;
using Engine;

/// <summary>What can lie on a cell, be bought in a shop or be counted in a bag.</summary>
[Folder("items", Many = true)]
public class Item : ContentRecord, IPoolableData, IChecked
{
    /// <summary>A number of <see cref="ItemIDType"/>, also one without a name there.</summary>
    public required int itemID;
    public required TextRecord localizedName;
    public TextRecord? localizedDescription;
    public required ItemCategory itemCategory;
    public required Picture itemIcon;

    /// <summary>Left out for equipment, which tells its own values.</summary>
    public ItemUse? use;
    public ItemRarity displayRarity;
    public int basePrice;

    /// <summary>Items without a template of their own share one.</summary>
    public Template? worldPrefab;
    public PickupTargetType pickupTarget;
    public bool isUsable;
    public bool autoMagnetOnDrop;

    /// <summary>What must be open before a dropped item flies to the player by itself.</summary>
    public string? magnetGateId;
    public SfxId dropSound = SfxId.Item_Generic_Drop,
        pickupSound = SfxId.Item_Generic_Pickup;

    public int PoolID => itemID;
    public Template? PoolPrefab => worldPrefab ?? DataManager.Instance.ItemDB.commonItemObjectPrefab;

    /// <summary>The hero has it now.</summary>
    /// <inheritdoc cref="Pickup"/>
    public void OnPickup(
        Character character,
        int floorPickupEffectMultiplier,
        long pickupSpawnSeq,
        string lootObjectKey
    ) => Take(new(character, Math.Max(1, floorPickupEffectMultiplier), pickupSpawnSeq, lootObjectKey));

    /// <summary>What anybody else has of it.</summary>
    public virtual void OnGenericPickup(Character character) { }

    public virtual void Check(ContentCheck check) => check.That(itemID > 0, itemID);

    /// <summary>Here it is only seen; kinds of items add what they bring.</summary>
    protected virtual void Take(Pickup found)
    {
        if (TryCountForEvent(found))
            ShowPickup(found.By);
    }

    /// <summary>False for money of an event that it has counted already, or has no more room for.</summary>
    bool TryCountForEvent(Pickup found) =>
        Game.Find<IEventLoot>() is not { } events
        || !events.IsEventCurrency(this)
        || events.TryRecordPickup(this, found.Times, found.SpawnSeq, found.LootObjectKey);

    void ShowPickup(Character taker)
    {
        const float HeadOffset = 1.1f;
        ObjectPoolManager.Instance.Get<Effect>(
            (int)PlayerEffectType.GetItem,
            taker.Object.Position,
            category: EffectCategory.Player
        );
        ItemPickupIconManager.Instance.ShowItemIcon(itemIcon, taker.HealthSystem.DamageNumberAnchor, HeadOffset);
        if (taker is Player hero && FirstRuns.AreNow)
            FirstFind.TellName(this, hero);
    }
}

public enum PickupTargetType
{
    PlayerOnly = 0,
    AllCharacters = 1,
}
