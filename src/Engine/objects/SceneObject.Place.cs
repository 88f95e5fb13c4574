using System.Numerics;

namespace Engine;

/// <summary>
/// Where it is. Y goes up; a unit is a cell in the world and a canvas unit on screens; angles are degrees against the
/// clock.
/// </summary>
public sealed partial class SceneObject
{
    public Vector2 LocalPosition { get; set; }
    public Vector2 LocalScale { get; set; } = Vector2.One;
    public float LocalAngle { get; set; }

    public Vector2 Position
    {
        get => Parent is { } parent ? Vector2.Transform(LocalPosition, parent.ToWorld) : LocalPosition;
        set =>
            LocalPosition =
                Parent is { } parent && Matrix3x2.Invert(parent.ToWorld, out Matrix3x2 back)
                    ? Vector2.Transform(value, back)
                    : value;
    }

    public float Angle
    {
        get => LocalAngle + (Parent?.Angle ?? 0);
        set => LocalAngle = value - (Parent?.Angle ?? 0);
    }

    public Matrix3x2 ToParent
    {
        get
        {
            Matrix3x2 own = Matrix3x2.CreateScale(LocalScale);
            if (LocalAngle != 0)
                own *= Matrix3x2.CreateRotation(LocalAngle * MathF.PI / 180);
            own.Translation = LocalPosition;
            return own;
        }
    }

    public Matrix3x2 ToWorld => Parent is { Parent: not null } parent ? ToParent * parent.ToWorld : ToParent;
}
