/*
 * The FirstHitBlock on the same object raises Blocked, which leads to BeginTransform: the AI is
 * switched off, the current action cancelled, the picture swapped and Co_Transform started. That
 * plays the change and then switches the AI on again.
 */
using System.Collections;
using Engine;

/// <summary>Blocks its first hit, falls apart and rises again with another look.</summary>
public sealed class EnemySkeleton : Enemy
{
    /// <summary>Its picture after it has risen again.</summary>
    public required Picture risen;
    public float transformFallbackDuration = 1;

    Picture? _initial;

    FirstHitBlock Block => field ??= Object.Need<FirstHitBlock>();

    protected override void Created()
    {
        base.Created();
        _initial = Renderer.picture;
    }

    protected override void Enabled()
    {
        base.Enabled();
        // Its last life may have left the risen picture on it.
        Renderer.picture = _initial;
        Block.Blocked += BeginTransform;
    }

    protected override void Disabled()
    {
        Block.Blocked -= BeginTransform;
        base.Disabled();
    }

    void BeginTransform()
    {
        aiMachine.OnDisableAI();
        CancelCurrentAction();
        ResetAnimatorToIdle(true);
        ResetColorInstant();
        Renderer.picture = risen;
        Run(Co_Transform());
    }

    IEnumerator Co_Transform()
    {
        try
        {
            yield return Co_PlayTransform(transformFallbackDuration);
        }
        finally
        {
            // If it died during the change, its AI stays off.
            if (!IsDie)
                aiMachine.OnEnableAI();
        }
    }
}
