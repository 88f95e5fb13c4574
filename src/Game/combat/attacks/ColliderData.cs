using System.Numerics;

/// <summary>The area in which an attack hits. It is a struct, so changing a copy doesn't change the attack.</summary>
public struct ColliderData
{
    public ColliderShapeType colliderShape;
    public float colliderRange;

    /// <summary>Width and height of a custom shape.</summary>
    public Vector2 customShapeSize;

    /// <summary>Keeps a custom shape from turning with its owner.</summary>
    public bool lockCustomColliderToWorldAxes;
    public AttackColliderType colliderType;

    /// <summary>In seconds, like the delay below.</summary>
    public float colliderDuration;
    public bool isColliderHasDelay;
    public float colliderDelayTime;

    /// <summary>Seconds from the moment at which the attack is made until its area hits.</summary>
    public readonly float SecondsToHit => isColliderHasDelay ? colliderDelayTime : 0;

    /// <summary>The size of any shape but a circle.</summary>
    public readonly Vector2 BoxSize =>
        colliderShape == ColliderShapeType.Custom ? customShapeSize : new Vector2(colliderRange);

    /// <summary>
    /// In degrees. Only custom shapes turn with their owner; their size is given for one who looks up.
    /// </summary>
    public readonly float AngleFor(Direction owner) =>
        colliderShape != ColliderShapeType.Custom || lockCustomColliderToWorldAxes
            ? 0
            : owner switch
            {
                Direction.Down => 180,
                Direction.Left => 90,
                Direction.Right => 270,
                _ => 0,
            };

    /// <summary>A strip that is one cell wide has no edges, so every hit counts as one in the centre.</summary>
    public readonly bool TreatsEntireRangeAsCenter() =>
        colliderShape == ColliderShapeType.Custom && (customShapeSize.X <= 1 || customShapeSize.Y <= 1);
}

public enum ColliderShapeType
{
    Box = 0,
    Circle = 1,
    Custom = 2,
}

public enum AttackColliderType
{
    Instant = 0,
    Sanctuary = 1,
}
