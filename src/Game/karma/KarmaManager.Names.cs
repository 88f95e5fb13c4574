/// <summary>The names that nobody here calls, and others may.</summary>
public partial class KarmaManager
{
    public void RestoreOwedKarmaChoicesAndResume() => Choices.Resume();

    public float EnemyAttackMultiplier
    {
        get => Enemies.Factors.Attack;
        set => Enemies.Factors = Enemies.Factors with { Attack = value };
    }

    public float EnemyHealthMultiplier
    {
        get => Enemies.Factors.Health;
        set => Enemies.Factors = Enemies.Factors with { Health = value };
    }

    public float EnemyAttackSpeedMultiplier
    {
        get => Enemies.Factors.AttackSpeed;
        set => Enemies.Factors = Enemies.Factors with { AttackSpeed = value };
    }

    public float EnemyMoveSpeedMultiplier
    {
        get => Enemies.Factors.MoveSpeed;
        set => Enemies.Factors = Enemies.Factors with { MoveSpeed = value };
    }

    public static string TryGetOxStringLocalized(string? entryKey, string? fallback) =>
        UiLocalizationHelper.Find(entryKey) ?? fallback ?? "";
}
