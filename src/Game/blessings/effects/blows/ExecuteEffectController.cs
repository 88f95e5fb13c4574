using Audio.SFX;
using Engine;

/// <summary>
/// Kills an enemy at the moment that its animation names. It disappears together with its target, so it can't kill
/// another enemy that the pool gives the same body.
/// </summary>
public sealed class ExecuteEffectController : Component
{
    public required Figure figure;

    Ref<IDamageable> _targetToKill;
    Picture _blessingIcon = null!; // Initialize sets it.

    public static void Begin(BlessEffectType effect, IDamageable target, Picture blessingIcon) =>
        BlessingEffect
            .Put(effect, target.Object.Position)
            .Need<ExecuteEffectController>()
            .Initialize(target, blessingIcon);

    public void Initialize(IDamageable target, Picture blessingIcon) =>
        (_targetToKill, _blessingIcon) = (new(target), blessingIcon);

    protected override void Created() => figure.Raised += Hear;

    protected override void LateUpdate()
    {
        if (_targetToKill.Now is { Object.IsActive: true } target && !figure.IsOver)
            Object.Position = target.Object.Position;
        else
            AutoReturnToPool();
    }

    protected override void Disabled() => _targetToKill = default;

    void Hear(ClipEvent moment)
    {
        if (moment.Raise == "swing")
            OnMoveFrame();
        else if (moment.Raise == "hit")
            OnHitFrame();
    }

    void OnMoveFrame() => Sfx.PlayAt(SfxId.Blessing_BlackLightMove, Object.Position);

    void OnHitFrame()
    {
        if (_targetToKill.Now is not { IsHittable: true } target)
            return;
        EventManager.Instance.BroadcastBlessingEffect(_blessingIcon);
        target.TakeDamage(new() { DamageAmount = DamageInfo.Deadly, IsCritical = true });
    }

    void AutoReturnToPool() => Pool.Return(Object);
}
