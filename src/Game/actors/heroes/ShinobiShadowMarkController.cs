/*
 * Has two modes that replace each other: Initialize ties the mark to a target, and
 * BeginMoveToWorldPosition drops that target and records a timed flight. Update carries out the
 * flight and does nothing otherwise.
 */
using System.Numerics;
using Engine;

/// <summary>A shadow mark. It lies below the feet of a foe, or flies to a cell and stays there.</summary>
public sealed class ShinobiShadowMarkController : FollowingMark
{
    /// <summary>While it flies.</summary>
    public float travelRotationSpeedDegrees = 1080;

    Vector2 _from,
        _to;
    double _begun;
    float _seconds;

    public bool IsMoving { get; private set; }

    public void Initialize(SceneObject target, Vector2 footOffset)
    {
        // Breaks off a flight under way, or Update would keep pulling the mark towards _to.
        IsMoving = false;
        Object.LocalAngle = 0;
        BeginFollow(target, footOffset);
    }

    public void BeginMoveToWorldPosition(Vector2 startWorldPosition, Vector2 targetWorldPosition, float moveDuration)
    {
        StopFollow();
        _from = startWorldPosition;
        _to = targetWorldPosition;
        _begun = Clock.Time;
        _seconds = moveDuration;
        IsMoving = true;
        Object.Position = startWorldPosition;
        Object.LocalAngle = 0;
    }

    protected override void Update()
    {
        if (!IsMoving)
            return;
        // Settled before the position, so that the last step uses exactly 1: however late the
        // frame, the mark ends on _to and upright.
        IsMoving = !Clock.IsOver(_begun + _seconds);
        float part = IsMoving ? (float)(Clock.Time - _begun) / _seconds : 1;
        Object.Position = Vector2.Lerp(_from, _to, Ease.Soft.At(part));
        Object.LocalAngle = IsMoving ? Object.LocalAngle + travelRotationSpeedDegrees * Clock.Delta : 0;
    }
}
