using System.Numerics;
using Audio.SFX;

/// <summary>In a full storm every few blows break ice out of the floor below all whom it hits.</summary>
public sealed partial class PlayerIceMage
{
    /// <summary>The nova, and how many blows bring one.</summary>
    public required AttackData breakthrough3Attack;
    public required int breakthrough3Blows;

    readonly HitWaves _blowWaves = new();

    /// <summary>The newest blow and its novas, for the others whom that blow hits.</summary>
    (AttackData? Attack, int Wave, int Novas) _newestBlow;

    EveryFewBlows Blows => field ??= new(this);

    void FireNovas(AttackData attack, int wave, HealthSystem struck)
    {
        if (!IsNormalAttackData(attack) || BreakthroughLevel < 3)
            return;
        // Novas take three stacks. A storm that can't have as many never brings any.
        if (Stacks.Count < MostStacks)
        {
            Blows.Forget();
            return;
        }
        if (_blowWaves.TryCount(attack, wave))
            _newestBlow = (attack, wave, Blows.Add(breakthrough3Blows));
        else if ((_newestBlow.Attack, _newestBlow.Wave) != (attack, wave))
            return;
        for (int nova = 0; nova < _newestBlow.Novas; nova++)
        {
            AttackSystem.GenerateAttack(
                breakthrough3Attack,
                this,
                targetingResult: new([new Vector3(struck.Object.Position, 0)])
            );
            Sfx.PlayAt(SfxId.Blessing_IceNova, struck.Object.Position);
        }
    }
}
