/// <summary>The drawing order within a row of cells. Smaller ones lie in front.</summary>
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
    /// <summary>The drawing order in that row. Lower rows cover higher ones.</summary>
    public static int InRow(this SortingOrder order, int y) => 10000 - (int)order - 10 * y;
}
