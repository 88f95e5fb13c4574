/// <summary>What covers what within a row; smaller ones lie in front.</summary>
public enum SortingOrder
{
    Player = 5,
    Enemy = 6,
    OverFeature = 7,
    Feature = 8,
    UnderFeature = 9,
}

public static class SortingOrders
{
    /// <summary>The order in which it is drawn: lower rows cover higher ones.</summary>
    public static int InRow(this SortingOrder order, int y) => 10000 - (int)order - 10 * y;
}
