using System.Diagnostics.CodeAnalysis;

/// <summary>A character that stands there and takes what comes.</summary>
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
