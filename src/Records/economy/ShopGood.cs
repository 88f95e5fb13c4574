/// <summary>A thing that is bought for star gems.</summary>
public sealed class ShopGood
{
    public const int MostAtOnce = 999;

    public ItemIDType item;

    /// <summary>What one costs.</summary>
    public int gems;
}
