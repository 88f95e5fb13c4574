using System.Collections;
using Engine;

/// <summary>Hurts a character who steps on it at once, and then again and again for as long as he stays.</summary>
public abstract class ContinuousDamageTrap : Trap
{
    public float damageInterval = 1;

    /// <summary>
    /// An effect with each wound. Without it players wouldn't see what hurts, since the character hides the trap.
    /// </summary>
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

    void StopBurning() => _burning?.Stop();

    IEnumerator Co_Burn(Character character)
    {
        Ref<Character> standing = character;
        while (true)
        {
            Ref<SceneObject> red = DangerArea.Show(ThisGrid, damageInterval, outlastsFight: true);
            try
            {
                yield return Wait.Seconds(damageInterval);
            }
            finally
            {
                Pool.Return(red.Now);
            }
            if (standing.Now is not { IsDie: false } victim)
                yield break;
            if (Character.StruckOn(ThisGrid) == victim)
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
