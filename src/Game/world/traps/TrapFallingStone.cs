using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>Whoever steps on it has a second to leave. It falls once.</summary>
public sealed class TrapFallingStone : Trap
{
    const float FallSeconds = 1,
        SeenSeconds = 0.35f,
        Height = 7;

    /// <summary>What falls, and what is left of it.</summary>
    public SceneObject? stone,
        rubble;
    public Template? dust;

    Routine? _fall;
    Vector2 _ground;

    protected override void Created()
    {
        if (stone is not null)
            _ground = stone.LocalPosition;
        base.Created();
    }

    public override bool CanTrigger(Character? character) => IsInCombat && base.CanTrigger(character);

    protected override void OnTrapTriggeredEnter(Character character)
    {
        Disarm();
        Sfx.PlayAt(SfxId.World_Trap_FallingStone_Trigger, Object.Position);
        _fall?.Stop();
        _fall = Run(Co_Fall());
    }

    protected override void OnTrapRuntimeReset()
    {
        _fall?.Stop();
        if (rubble is not null)
            rubble.IsOn = false;
    }

    protected override void OnTrapDisabled() => _fall?.Stop();

    IEnumerator Co_Fall()
    {
        Look?.Warn();
        try
        {
            for (double end = Clock.Time + FallSeconds; !Clock.IsOver(end); )
            {
                ShowStone((float)(end - Clock.Time) / SeenSeconds);
                yield return null;
            }
            if (!IsInCombat || ThisGrid is null)
                yield break;
            Sfx.PlayAt(SfxId.World_Trap_FallingStone_Impact, Object.Position);
            if (dust is not null)
                Pool.Get(dust, Object.Position);
            if (rubble is not null)
                rubble.IsOn = true;
            HitWhoeverStandsHere();
        }
        finally
        {
            if (stone is not null)
                stone.IsOn = false;
            Look?.Sleep();
        }
    }

    /// <summary>Unseen once the fight is over: then it won't come down.</summary>
    void ShowStone(float aboveGround)
    {
        if (stone is null)
            return;
        stone.IsOn = aboveGround <= 1 && IsInCombat;
        stone.LocalPosition = _ground + new Vector2(0, Height * aboveGround);
    }
}
