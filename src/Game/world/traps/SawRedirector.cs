using Engine;

/// <summary>Sends each saw that reaches it in another direction.</summary>
public sealed class SawRedirector : Component
{
    public SawDirection targetDirection;

    protected override void Created() => Object.Need<Shape>().ContactBegan += Turn;

    void Turn(Shape other) => other.Object.Get<TrapSaw>()?.ChangeDirection(targetDirection, Object.Position, this);
}
