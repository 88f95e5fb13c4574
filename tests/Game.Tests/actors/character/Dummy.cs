using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>Stands there and takes it. With the parts of <see cref="Parts"/> it also moves.</summary>
public sealed class Dummy : Character
{
    [SetsRequiredMembers]
    public Dummy() =>
        data = new CharacterData
        {
            maxHp = 100,
            attackDamage = 100,
            stepSeconds = 0.4f,
        };

    public static Component[] Parts =>
        [new AttributeSystem(), new HealthSystem(), new ConditionHandler(), new CharacterMove()];

    public void Die() => HandleDeath();
}
