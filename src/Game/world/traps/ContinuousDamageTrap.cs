using System.Collections;
using Engine;

/// <summary>Hurts at once, and again and again as long as somebody stays.</summary>
public abstract class ContinuousDamageTrap : Trap
{
    public float damageInterval = 1;

    /// <summary>Comes with each wound: whoever stands there hides what hurts him.</summary>
    public required Template burst;

    Routine? _burning;

    public override void OnCharacterLeave(Character character)
    {
        StopBurning();
        base.OnCharacterLeave(character);
    }

    protected override void OnTrapTriggeredEnter(Character character)
    {
        StopBurning();
        Burn(character);
        _burning = Run(Co_Burn(character));
    }

    protected override void OnTrapRuntimeReset() => StopBurning();

    protected override void OnTrapDisabled() => StopBurning();

    void StopBurning() => _burning?.Stop();

    IEnumerator Co_Burn(Character character)
    {
        Ref<Character> standing = character;
        while (true)
        {
            yield return Wait.Seconds(damageInterval);
            if (standing.Now is not { IsDie: false } victim)
                yield break;
            Burn(victim);
        }
    }

    void Burn(Character character)
    {
        if (character.HasTrapImmunity())
            return;
        DamageTaken taken = character.HealthSystem.TakeDamage(
            TrapHit.On(character.HealthSystem) with
            {
                HitPoint = new(character.Object.Position, 0),
            }
        );
        if (taken != default)
            Pool.Get(burst, Object.Position);
    }
}
