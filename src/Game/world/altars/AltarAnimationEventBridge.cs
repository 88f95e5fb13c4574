using Engine;

/// <summary>Plays the sounds for which the clips of an altar call.</summary>
public sealed class AltarAnimationEventBridge : Component
{
    BlessingAltarController? _controller;

    public void OnRebuildAnimationEvent() => _controller?.PlayRebuildSound();

    public void OnTempleStartAnimationEvent() => _controller?.PlaySpawnSound();

    protected override void Created()
    {
        _controller = Object.GetInParents<BlessingAltarController>(alsoInactive: true);
        var animator = Object.Need<Animator>();
        animator.On("rebuild", OnRebuildAnimationEvent);
        animator.On("spawn", OnTempleStartAnimationEvent);
    }
}
