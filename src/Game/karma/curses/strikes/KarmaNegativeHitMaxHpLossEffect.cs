using System.Numerics;

/// <summary>Each hit takes some life more, past the shield.</summary>
public sealed class KarmaNegativeHitMaxHpLossEffect : KarmaNegativeHitEffect
{
    /// <summary>Of all the life that the hero can have.</summary>
    public required float fraction;

    public override object[] GetDescriptionArguments() => [Percent(fraction)];

    protected override void Worsen(Player hero, HealthSystem health)
    {
        int before = health.CurrentHp;
        health.LoseHealthFromKarmaDuringDamage(health.GetAmountFromMaxHpPercent(fraction));
        ShowOn(hero);
        // Beside what the hit itself has taken.
        var beside = new Vector3(0.9f, 0.6f, 0);
        DamageNumberManager.Instance.ShowNumber(
            new(
                new Vector3(health.DamageNumberAnchor.Position, 0) + beside,
                before - health.CurrentHp,
                DamageNumberStyle.Purple,
                DamageNumberSymbol.Minus
            )
        );
    }
}
