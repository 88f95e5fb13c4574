/// <summary>How much stronger karma makes the enemies of a run.</summary>
public partial class KarmaManager
{
    public float EnemyHealthMultiplier { get; set; } = 1;
    public float EnemyAttackMultiplier { get; set; } = 1;
    public float EnemyAttackSpeedMultiplier { get; set; } = 1;
    public float EnemyMoveSpeedMultiplier { get; set; } = 1;
}
