/// <summary>
/// Only his health grows with the stage, not his attack or speed. He is defeated with the stars that he places.
/// </summary>
public sealed class EnemyAstraGolem : EnemyBoss
{
    public override float BaseAttackDamage => data.attackDamage * Karma.Attack;
    public override float BaseMoveSpeed => 1;
    public override float BaseAttackSpeed => data.AttackSpeed;
}
