using Audio.SFX;

/// <summary>Burns also when nobody fights any more.</summary>
public sealed class TrapLava : ContinuousDamageTrap
{
    protected override void OnTrapTriggeredEnter(Character character)
    {
        Sfx.PlayAt(SfxId.World_Trap_Lava_Step, Object.Position);
        base.OnTrapTriggeredEnter(character);
    }
}
