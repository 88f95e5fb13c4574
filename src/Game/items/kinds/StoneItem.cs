/// <summary>A stone that can be set, of one rarity.</summary>
public sealed class StoneItem : Item
{
    public int maxSubOptionCount = 1;
    public List<EquipmentStat> baseStats = [];

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        check.That(itemCategory == ItemCategory.Stone, itemCategory);
        check.That(maxSubOptionCount >= 0, maxSubOptionCount);
    }
}
