using System.Numerics;
using Engine;

/// <summary>A shadow mark, below the feet of whom it is on or on its way to a cell.</summary>
public sealed class ShinobiShadowMarkController : Component
{
    /// <summary>While it flies.</summary>
    public float travelRotationSpeedDegrees = 1080;

    Ref<SceneObject> _target;
    Vector2 _footOffset, _from, _to;
    double _begun;
    float _seconds;

    public bool IsMoving { get; private set; }

    public void Initialize(SceneObject target, Vector2 footOffset)
    {
        (_target, _footOffset, IsMoving) = (target, footOffset, false);
        (Object.Position, Object.LocalAngle) = (target.Position + footOffset, 0);
    }

    public void BeginMoveToWorldPosition(Vector2 startWorldPosition, Vector2 targetWorldPosition, float moveDuration)
    {
        (_target, _from, _to) = (default, startWorldPosition, targetWorldPosition);
        (_begun, _seconds, IsMoving) = (Clock.Time, moveDuration, true);
        (Object.Position, Object.LocalAngle) = (startWorldPosition, 0);
    }

    protected override void Update()
    {
        if (!IsMoving) return;
        IsMoving = !Clock.IsOver(_begun + _seconds);
        float part = IsMoving ? (float)(Clock.Time - _begun) / _seconds : 1;
        Object.Position = Vector2.Lerp(_from, _to, part * part * (3 - 2 * part));
        Object.LocalAngle = IsMoving ? Object.LocalAngle + travelRotationSpeedDegrees * Clock.Delta : 0;
    }

    protected override void LateUpdate()
    {
        if (!IsMoving && _target.Now is { IsActive: true } target) Object.Position = target.Position + _footOffset;
    }
}
