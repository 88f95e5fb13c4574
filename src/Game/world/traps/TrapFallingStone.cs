using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>A stone that falls once: a second after somebody has stepped on the cell.</summary>
public sealed class TrapFallingStone : Trap
{
    const float FallSeconds = 1,
        SeenSeconds = 0.35f,
        Height = 7;

    /// <summary>The stone that falls, and what is left of it on the ground.</summary>
    public required SceneObject stone,
        rubble;
    public required Template dust;

    Routine? _fall;
    Vector2 _ground;

    public override bool IsHarmless => !IsInCombat;

    public override bool CanTrigger(Character? character) => IsInCombat && base.CanTrigger(character);

    protected override void Created()
    {
        _ground = stone.LocalPosition;
        base.Created();
    }

    protected override void OnTrapTriggeredEnter(Character character)
    {
        Disarm();
        Sfx.PlayAt(SfxId.World_Trap_FallingStone_Trigger, Object.Position);
        // ResetTrap can arm the trap again while a stone is still falling.
        _fall?.Stop();
        _fall = Run(Co_Fall());
    }

    protected override void OnTrapRuntimeReset() => rubble.IsOn = false;

    IEnumerator Co_Fall()
    {
        Look.Warn();
        try
        {
            for (double end = Clock.Time + FallSeconds; !Clock.IsOver(end); )
            {
                WarnWhoeverStandsHere(end - Clock.Time);
                ShowStone((float)(end - Clock.Time) / SeenSeconds);
                yield return null;
            }
            if (!IsInCombat)
                yield break;
            Sfx.PlayAt(SfxId.World_Trap_FallingStone_Impact, Object.Position);
            Pool.Get(dust, Object.Position);
            rubble.IsOn = true;
            HitWhoeverStandsHere();
        }
        finally
        {
            stone.IsOn = false;
            Look.Sleep();
        }
    }

    /// <summary>Moves the stone. It disappears when the fight is over, since then it won't hit anybody.</summary>
    /// <param name="aboveGround">1 where the stone comes into view, 0 on the ground.</param>
    void ShowStone(float aboveGround)
    {
        stone.IsOn = aboveGround <= 1 && IsInCombat;
        stone.LocalPosition = _ground + new Vector2(0, Height * aboveGround);
    }
}
