using Engine;

/// <summary>Plays the sounds that the animation clips of an altar ask for.</summary>
public sealed class AltarAnimationEventBridge : Component
{
    BlessingAltarController _controller = null!; // Found when it is created.

    public void OnRebuildAnimationEvent() => _controller.PlayRebuildSound();

    public void OnTempleStartAnimationEvent() => _controller.PlaySpawnSound();

    protected override void Created()
    {
        _controller = Object.NeedInParents<BlessingAltarController>();
        var animator = Object.Need<Animator>();
        animator.On("rebuild", OnRebuildAnimationEvent);
        animator.On("spawn", OnTempleStartAnimationEvent);
    }
}
