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

    /// <summary>What the hero has of it. Here only what is seen; kinds of items add their own.</summary>
    /// <param name="floorPickupEffectMultiplier">How often it counts; below 2 once.</param>
    /// <param name="pickupSpawnSeq">Its number in the run; 0 for what never lay in a room.</param>
    /// <param name="lootObjectKey">What it came from.</param>
    public virtual void OnPickup(
        Character character,
        int floorPickupEffectMultiplier,
        long pickupSpawnSeq,
        string lootObjectKey
    )
    {
        const float HeadOffset = 1.1f;
        if (
            Game.Find<IEventLoot>() is { } events
            && events.IsEventCurrency(this)
            && !events.TryRecordPickup(this, floorPickupEffectMultiplier, pickupSpawnSeq, lootObjectKey)
        )
            return;
        ObjectPoolManager.Instance.Get<Effect>(
            (int)PlayerEffectType.GetItem,
            character.Object.Position,
            category: EffectCategory.Player
        );
        ItemPickupIconManager.Instance.ShowItemIcon(
            itemIcon,
            character.HealthSystem?.DamageNumberAnchor ?? character.Object,
            HeadOffset
        );
        if (character is Player && FirstRuns.AreNow)
            TellName(character);
    }

    /// <summary>What anybody else has of it.</summary>
    public virtual void OnGenericPickup(Character character) { }

    public virtual void Check(ContentCheck check) => check.That(itemID > 0, itemID);

    /// <summary>Once: the sign beside its number says nothing to somebody who has never held one.</summary>
    void TellName(Character hero)
    {
        // It rises, and ends above the picture of what it names.
        const float FromHead = 0.6f;
        KeyValueStore store = Game.Of<KeyValueStore>();
        string key = $"item_named_{itemID}";
        // Two names at one time can't be read. The other thing says its own the next time.
        if (store.GetInt(key) > 0 || Game.Current.Scenes.Find<InGameMessageView>() is not null)
            return;
        store.SetInt(key, 1);
        store.FlushSoon();
        InGameMessageManager.Instance.ShowMessage(
            Game.Of<Texts>().Of(localizedName),
            hero.Object,
            overrideOffset: FromHead
        );
    }
}

public enum PickupTargetType
{
    PlayerOnly = 0,
    AllCharacters = 1,
}
