/*
 * Carries one kind of target: each constructor sets Type and its own list, and the other list
 * stays null. The list is kept, not copied.
 */
using System.Numerics;

/// <summary>The targets that were chosen: either entities or places.</summary>
public sealed class TargetingResult
{
    public TargetingResult(List<GridEntity> targets) => (Type, Targets) = (TargettingType.Object, targets);

    public TargetingResult(List<Vector3> positions) => (Type, Positions) = (TargettingType.Position, positions);

    public TargettingType Type { get; }
    public List<GridEntity>? Targets { get; }
    public List<Vector3>? Positions { get; }
}

public enum TargettingType
{
    Object = 0,
    Position = 1,
}
