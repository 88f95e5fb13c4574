using System.Diagnostics.CodeAnalysis;

/// <summary>Stands there and takes it.</summary>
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

    public void Die() => HandleDeath();
}
