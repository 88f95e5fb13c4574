using System.Numerics;

/// <summary>
/// The place in front of the target, as seen from the attacker, or the one behind it, such as to push it there.
/// </summary>
public sealed class TargetInDirectionTargetingModule : BaseTargetingModule
{
    public bool isInDirection,
        isBackInDirection;

    public override TargetingResult? FindTargets(TargetingContext context)
    {
        List<Vector3> places = [];
        if (context.target is not { IsAlive: true } target)
            return new(places);
        var middle = new Vector3(target.Position, 0);
        if (isInDirection)
            places.Add(middle - context.Way);
        if (isBackInDirection)
            places.Add(middle + context.Way);
        return new(places);
    }
}
