using Engine;

/// <summary>
/// Hangs over a golden elevator that leads to Zeriz. Whoever carries gold knows then where he can spend it.
/// </summary>
public sealed class ZerizsSign : Component
{
    public required Sprite elevator,
        sign;

    /// <summary>The room behind the elevator when the sign was hung up or taken down.</summary>
    SceneObject? _behind;

    protected override void Disabled() => _behind = null;

    protected override void Update()
    {
        SceneObject? behind = StageManager.InstanceOrNone?.SideRooms.Waiting;
        // Once the hero is on his way there, no room waits any more.
        if (behind is null || behind == _behind)
            return;
        _behind = behind;
        sign.order = elevator.order + 1;
        // Before she has come to the camp, she is missing in her rooms, too.
        sign.Object.IsOn = behind.GetInChildren<Npc_Zeriz>(alsoInactive: true) is { Object.IsOn: true };
    }
}
