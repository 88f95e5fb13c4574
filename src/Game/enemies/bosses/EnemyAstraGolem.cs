/// <summary>His health grows with his stage, what he does doesn't. What fells him are the stars that he lays.</summary>
public sealed class EnemyAstraGolem : EnemyBoss
{
    public override float BaseAttackDamage => data.attackDamage * Karma.Attack;
    public override float BaseMoveSpeed => 1;
    public override float BaseAttackSpeed => data.AttackSpeed;
}
