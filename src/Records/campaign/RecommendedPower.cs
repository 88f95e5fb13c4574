/// <summary>How strong a hero should be for a stage of the campaign. Game and server must count alike.</summary>
public static class RecommendedPower
{
    /// <param name="coefficient">The same for the whole campaign.</param>
    public static int Of(float enemyHpMultiplier, float enemyAtkMultiplier, float coefficient) =>
        (int)MathF.Round(Math.Max(0, Math.Max(enemyHpMultiplier, enemyAtkMultiplier)) * Math.Max(0, coefficient));
}
