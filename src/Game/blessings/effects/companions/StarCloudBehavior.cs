using System.Collections;
using System.Numerics;
using Engine;

/// <summary>A cloud that stays where it appeared, and shoots at all enemies around it.</summary>
public sealed class StarCloudBehavior : Component
{
    public required float secondsBetweenStars;

    Ref<Player> _owner;

    /// <param name="radius">In cells, to each side.</param>
    /// <param name="performance">A stronger cloud shoots more often, and is larger. 1 is the usual strength.</param>
    public void Initialize(Player owner, AttackData star, float duration, int radius, float performance)
    {
        _owner = owner;
        Object.LocalScale *= SummonKarmaPerformance.GetVisualScaleMultiplier(performance);
        // This routine must run first, or the cloud would shoot once more at the moment when it vanishes.
        Run(Co_Vanish(duration));
        Run(Co_Shoot(star, radius, secondsBetweenStars / performance));
    }

    IEnumerator Co_Shoot(AttackData star, int radius, float interval)
    {
        List<Enemy> foes = [];
        while (true)
        {
            Search(radius, foes);
            foreach (Enemy foe in foes)
                if (_owner.Now is { AttackSystem: var attacks } owner)
                    attacks.CreateModuleExecutor(
                        star,
                        owner,
                        foe.Object,
                        new(foe.Object.Position, 0),
                        new Vector3(Object.Position, 0)
                    );
            yield return Wait.Seconds(BlessingTimeHelper.GetScaledDuration(interval));
        }
    }

    IEnumerator Co_Vanish(float duration)
    {
        yield return Wait.Seconds(BlessingTimeHelper.GetScaledDuration(duration));
        Pool.Return(Object);
    }

    void Search(int radius, List<Enemy> into)
    {
        into.Clear();
        foreach (Grid cell in new CellSquare(GridRepository.Instance.CellAt(Object.Position), radius))
            // Large enemies cover several cells.
            if (
                cell.GridEntity is Enemy { HealthSystem: { IsHittable: true, Faction: Faction.Enemy } } foe
                && !into.Contains(foe)
            )
                into.Add(foe);
    }
}
