/// <summary>The one at the end of a stage.</summary>
public partial class EnemyBoss : Enemy;
