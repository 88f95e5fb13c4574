/// <summary>Factors on what an enemy can do: 1 leaves it as it is.</summary>
public readonly record struct EnemyFactors(float Attack, float Health, float AttackSpeed, float MoveSpeed)
{
    const float Same = 1e-5f;

    public static EnemyFactors One => new(1, 1, 1, 1);

    public static EnemyFactors operator +(EnemyFactors one, EnemyFactors other) =>
        new(
            one.Attack + other.Attack,
            one.Health + other.Health,
            one.AttackSpeed + other.AttackSpeed,
            one.MoveSpeed + other.MoveSpeed
        );

    public EnemyFactors AtLeast(float least) =>
        new(Math.Max(least, Attack), Math.Max(least, Health), Math.Max(least, AttackSpeed), Math.Max(least, MoveSpeed));

    /// <summary>
    /// Equal but for rounding: the same changes differ a little when they are summed in another order.
    /// </summary>
    public bool IsNear(EnemyFactors other) =>
        MathF.Abs(Attack - other.Attack) < Same
        && MathF.Abs(Health - other.Health) < Same
        && MathF.Abs(AttackSpeed - other.AttackSpeed) < Same
        && MathF.Abs(MoveSpeed - other.MoveSpeed) < Same;
}
