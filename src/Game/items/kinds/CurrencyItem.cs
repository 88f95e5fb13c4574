/// <summary>Money, and whatever else is counted instead of used.</summary>
public sealed class CurrencyItem : Item
{
    const int GoldOfCoin = 5;

    public required CurrencyType currencyType;
    public int amount = 1;

    public override void OnPickup(Character character, int floorPickupEffectMultiplier, long pickupSpawnSeq, string lootObjectKey)
    {
        if (ItemManager.Instance is not { } bag) return;
        base.OnPickup(character, floorPickupEffectMultiplier, pickupSpawnSeq, lootObjectKey);
        int times = Math.Max(1, floorPickupEffectMultiplier), paid = amount * times;
        switch (currencyType)
        {
            // A coin is a coin, however many lie in the pile.
            case CurrencyType.GoldCoin: bag.AddGold(GoldOfCoin * times); break;
            case CurrencyType.SilverCoin: bag.AddGold(paid); break;
            case CurrencyType.Key: bag.AddKeys(paid); break;
            case CurrencyType.Pickaxe: bag.AddPickaxes(paid); break;
        }
    }
}
