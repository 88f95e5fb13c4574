/// <summary>Who stands in front of whom.</summary>
public static class Rows
{
    /// <summary>Lower rows cover higher ones; within a row the kind with the lower number is in front.</summary>
    public static int Order(float row, int kind) => (int)MathF.Round(10000 - 10 * row) - kind;
}
