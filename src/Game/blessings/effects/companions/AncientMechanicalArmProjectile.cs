/*
 * Flies a pooled hand through one grab. Launch starts Co_Grab, which sends the hand out with
 * Co_Fly, stuns the enemy, clings to it in Co_Hold, flies back and returns the object to the pool.
 * These coroutines move the object, while LateUpdate turns the hand and spans the cable to
 * wherever it is by then. Damage to the owner sets _isCalledBack, which ends the outward flight or
 * the hold, but not the return.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>An iron hand on a cable. It flies to an enemy, holds it for a while, and is reeled in again.</summary>
public sealed class AncientMechanicalArmProjectile : Component
{
    const float ArriveDistance = 0.35f,
        CableRangeBonus = 1,
        TooNear = 0.01f,
        FromLeftToRight = 180;
    /// <summary>
    /// Factors on speed: at 10 the hand starts at 3.5, gains 45 per second and is capped at 18
    /// after about a third of a second.
    /// </summary>
    const float LaunchSpeedMultiplier = 0.35f,
        MaxSpeedMultiplier = 1.8f,
        AccelerationMultiplier = 4.5f;

    public required Sprite hand;
    public required Cable cable;
    public required Picture flySprite,
        hitSprite;

    /// <summary>The usual speed in cells per second. It starts slower, and soon exceeds this.</summary>
    public float speed = 10;
    public required float holdSeconds;
    public required int stunGrade,
        shockGrade;

    Ref<Player> _owner;
    Ref<Enemy> _target;
    bool _isCalledBack;
    Action? _unhear;

    /// <param name="shocked">Called when the hand has held the enemy for long enough to shock it.</param>
    public void Launch(Player owner, Enemy target, float scaleRange, Action shocked)
    {
        _owner = owner;
        _target = target;
        // The component is reused, so a call back from the last flight must not end this one.
        _isCalledBack = false;
        void CallBack(DamageInfo hit) => _isCalledBack = true;
        owner.HealthSystem.OnDamaged += CallBack;
        _unhear = () => owner.HealthSystem.OnDamaged -= CallBack;
        Object.Position = ShoulderOf(owner);
        Run(Co_Grab(scaleRange + CableRangeBonus, shocked));
    }

    protected override void LateUpdate()
    {
        if (_owner.Now is not { } owner)
            return;
        Vector2 way = Object.Position - ShoulderOf(owner);
        // So close to the shoulder the direction means nothing, so the hand keeps its last angle.
        if (way.Length() > TooNear)
        {
            // If the picture were turned round instead, the light on it would come from below.
            hand.mirror = way.X > 0;
            // Straight left gives 180 - 180 = 0, straight right gives 0 with the picture mirrored,
            // so it is upright both ways.
            hand.Object.Angle = Angles.Of(way) - (hand.mirror ? 0 : FromLeftToRight);
        }
        cable.Span(ShoulderOf(owner), Object.Position);
    }

    /// <summary>
    /// Without the unsubscribing, the owner's next damage would still call back a hand that lies in
    /// the pool.
    /// </summary>
    protected override void Disabled()
    {
        _unhear?.Invoke();
        _unhear = null;
        _owner = default;
        _target = default;
    }

    IEnumerator Co_Grab(float longest, Action shocked)
    {
        // If the target is lost, the goal becomes the hand's own place; the distance is then 0 and
        // the flight ends.
        yield return Co_Fly(
            () => _target.Now is { IsDie: false, IsActive: true } target ? target.Object.Position : Object.Position,
            canBeCalledBack: true
        );
        // The flight also ends on a call back or a death, so arrival has to be checked here.
        if (!_isCalledBack && _owner.Now is { IsDie: false } && _target.Now is { IsDie: false, IsActive: true } grabbed)
        {
            hand.picture = hitSprite;
            cable.slack = 0;
            grabbed.ConditionHandler.AddEffect(StatusType.Stun, stunGrade, _owner.Now, this);
            yield return Co_Hold(longest, shocked);
        }
        yield return Co_Fly(
            () => _owner.Now is { } owner ? ShoulderOf(owner) : Object.Position,
            canBeCalledBack: false
        );
        Pool.Return(Object);
    }

    IEnumerator Co_Fly(Func<Vector2> goal, bool canBeCalledBack)
    {
        hand.picture = flySprite;
        cable.slack = 1;
        float now = speed * LaunchSpeedMultiplier;
        while (_owner.Now is { IsDie: false } && !(canBeCalledBack && _isCalledBack))
        {
            now = MathF.Min(now + speed * AccelerationMultiplier * Clock.Delta, speed * MaxSpeedMultiplier);
            Vector2 place = goal(),
                way = place - Object.Position;
            float left = way.Length(),
                step = now * Clock.Delta;
            Object.Position = left <= step ? place : Object.Position + way * (step / left);
            // The distance was measured before the move: with 0.6 left and a step of 0.3, 0.3
            // remains and counts as arrived.
            if (left - step <= ArriveDistance)
                yield break;
            yield return null;
        }
    }

    /// <summary>
    /// Shocks only after the full time; a call back, a death or too great a distance ends the hold
    /// without it.
    /// </summary>
    IEnumerator Co_Hold(float longest, Action shocked)
    {
        double end = Clock.Time + holdSeconds;
        while (
            !_isCalledBack
            && _owner.Now is { IsDie: false } owner
            && _target.Now is { HealthSystem.IsHittable: true } held
            && Vector2.Distance(ShoulderOf(owner), held.Object.Position) <= longest
        )
        {
            Object.Position = held.Object.Position;
            if (Clock.IsOver(end))
            {
                held.ConditionHandler.AddEffect(StatusType.Shock, shockGrade, owner, this);
                shocked();
                yield break;
            }
            yield return null;
        }
    }

    static Vector2 ShoulderOf(Player owner) => owner.Renderer.Bounds.Middle;
}
