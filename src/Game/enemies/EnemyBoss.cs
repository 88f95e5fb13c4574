/// <summary>The one at the end of a stage.</summary>
public partial class EnemyBoss : Enemy
{
    protected override void Created()
    {
        base.Created();
        Object.Add(new SeeThrough());
    }
}
