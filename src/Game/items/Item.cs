using Audio.SFX;
using Engine;

/// <summary>An item can lie on a cell, be sold in a shop or be counted in a bag.</summary>
[Folder("items", Many = true)]
public class Item : ContentRecord, IPoolableData, IChecked
{
    /// <summary>Usually a value of <see cref="ItemIDType"/>, though some items have no name there.</summary>
    public required int itemID;
    public required TextRecord localizedName;
    public TextRecord? localizedDescription;
    public required ItemCategory itemCategory;
    public required Picture itemIcon;

    /// <summary>Says where the player can spend the item; null for equipment.</summary>
    public ItemUse? use;

    /// <summary>
    /// The sentence for a player who has too few of it. Without one he reads "You need more", with the item's picture.
    /// </summary>
    public TextRecord? shortage;
    public ItemRarity displayRarity;
    public int basePrice;

    /// <summary>Items without a template of their own share one.</summary>
    public Template? worldPrefab;
    public PickupTargetType pickupTarget;
    public bool isUsable;
    public bool autoMagnetOnDrop;

    /// <summary>The gate that must be open before a dropped item flies to the player by itself.</summary>
    public string? magnetGateId;
    public SfxId dropSound = SfxId.Item_Generic_Drop,
        pickupSound = SfxId.Item_Generic_Pickup;

    public int PoolID => itemID;
    public Template PoolPrefab => worldPrefab ?? DataManager.Instance.ItemDB.commonItemObjectPrefab;

    /// <inheritdoc cref="shortage"/>
    /// <returns>The sentence or its key.</returns>
    public string Shortage => shortage?.Name ?? Game.Of<Texts>().Format("exchange.short", $"<sprite={itemIcon.Name}>");

    /// <summary>Called when a hero has taken the item.</summary>
    /// <inheritdoc cref="Pickup"/>
    public void OnPickup(
        Character character,
        int floorPickupEffectMultiplier,
        long pickupSpawnSeq,
        string lootObjectKey
    ) => Take(new(character, Math.Max(1, floorPickupEffectMultiplier), pickupSpawnSeq, lootObjectKey));

    /// <summary>Called when anybody else has taken the item.</summary>
    public virtual void OnGenericPickup(Character character) { }

    public virtual void Check(ContentCheck check) => check.That(itemID > 0, itemID);

    /// <summary>Shows what was taken. Each kind of item adds what it gives to the hero.</summary>
    protected virtual void Take(Pickup found)
    {
        if (TryCountForEvent(found))
            ShowPickup(found.By);
    }

    /// <summary>False for an event's coin that was already counted, or that is more than the event allows.</summary>
    bool TryCountForEvent(Pickup found) =>
        Game.Of<IEventLoot>().CoinOf(this)?.TryTake(found.Times, found.SpawnSeq, found.LootObjectKey) != false;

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
