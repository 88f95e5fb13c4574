using System.Numerics;
using Engine;

/// <summary>
/// The cells below something that a boss drops, from the far end of his room to the near one. They stay red until it
/// has passed.
/// </summary>
static class WayDown
{
    /// <summary>How near the middle of a cell it strikes whoever stands there.</summary>
    const float Reach = StraightWay.Beyond;

    /// <param name="from">Where it hangs in the air before it falls. Between two columns it falls through both.</param>
    /// <param name="waitSeconds">How much later than now it will appear there.</param>
    public static List<Ref<SceneObject>> Mark(Enemy boss, AttackData attack, Vector3 from, float waitSeconds = 0)
    {
        var marks = new List<Ref<SceneObject>>();
        float hangs = waitSeconds + ((attack.behaviorModule as ProjectileBehaviorModule)?.launchDelay ?? 0);
        float speed = attack.behaviorSpeed;
        bool isHeavy = boss.IsHeavy(attack.damageRate),
            isStopped = false;
        for (int far = 0; far < speed * attack.behaviorDuration + Reach && !isStopped; far++)
        for (int x = (int)MathF.Floor(from.X); x <= MathF.Ceiling(from.X); x++)
            if (
                GridRepository.Instance.GetGridAt(x, (int)from.Y - far) is not { IsWalkable: true } cell
                || IsShelter(cell, boss)
            )
                isStopped = true;
            else if (
                cell.GridEntity != boss
                && DangerArea.Show(cell, hangs + MathF.Max(far - Reach, 0) / speed, 2 * Reach / speed, isHeavy)
                    is { } mark
            )
                marks.Add(mark);
        return marks;
    }

    /// <summary>Whether what stands there stops the thing, so that the cells behind it are safe.</summary>
    public static bool IsShelter(Grid cell, Enemy boss) =>
        cell.GridEntity is Enemy { IsDie: false } or IStopsProjectiles && cell.GridEntity != boss;
}
