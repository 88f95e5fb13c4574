using Audio.SFX;

/// <summary>Unlike most traps, lava also hurts when there is no fight.</summary>
public sealed class TrapLava : ContinuousDamageTrap
{
    protected override void OnTrapTriggeredEnter(Character character)
    {
        Sfx.PlayAt(SfxId.World_Trap_Lava_Step, Object.Position);
        base.OnTrapTriggeredEnter(character);
    }
}
