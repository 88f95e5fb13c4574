using System.Numerics;

/// <summary>
/// The numbers that fly up from it: losses come with their hit, gains when health or shield has risen.
/// </summary>
public abstract partial class Character
{
    /// <summary>The height goes on top of the number's own.</summary>
    public Vector3 damageNumberOffset;
    public Vector3 shieldNumberOffset = new(0, -0.25f, 0);

    const float AsideCells = 0.75f,
        LowerCells = 0.7f;

    protected int previousHealthValue,
        previousShieldValue;
    float _besideHead;

    protected virtual void HandleDamageNumbers(DamageInfo info)
    {
        bool isHero = HealthSystem.Faction == Faction.Player;
        // Whoever strikes from above or below stands where the number would fly. His own flies on the other side.
        _besideHead =
            !info.IsBlow || MathF.Abs(info.IncomingDirection.Y) <= MathF.Abs(info.IncomingDirection.X) ? 0
            : isHero ? -AsideCells
            : AsideCells;
        int lost = info.IntendedDamageToHealth >= 1 ? info.IntendedDamageToHealth : info.DamageToHealth;
        if (lost > 0 && isHero)
            ShowNumber(lost, DamageNumberStyle.PlayerDamage, DamageNumberSymbol.Minus);
        else if (lost > 0)
            ShowNumber(
                lost,
                info.IsCritical ? DamageNumberStyle.Critical : DamageNumberStyle.Normal,
                DamageNumberSymbol.None
            );
        if (info.DamageToShield >= 1)
            ShowNumber(info.DamageToShield, DamageNumberStyle.Shield, DamageNumberSymbol.None);
        _besideHead = 0;
    }

    void HandleHealthChangedForNumbers(int current, int previous, int max)
    {
        if (current > previousHealthValue)
            ShowNumber(current - previousHealthValue, DamageNumberStyle.Heal, DamageNumberSymbol.Plus);
        previousHealthValue = current;
    }

    void HandleShieldChangedForNumbers(int currentShield)
    {
        if (currentShield > previousShieldValue)
            ShowNumber(currentShield - previousShieldValue, DamageNumberStyle.Shield, DamageNumberSymbol.Plus);
        previousShieldValue = currentShield;
    }

    void ShowNumber(int value, DamageNumberStyle style, DamageNumberSymbol symbol)
    {
        bool isShield = style == DamageNumberStyle.Shield;
        Vector3 offset = isShield ? shieldNumberOffset : damageNumberOffset;
        Vector3 place =
            new Vector3(HealthSystem.DamageNumberAnchor.Position, 0)
            + new Vector3(offset.X + _besideHead, -LowerCells * MathF.Abs(_besideHead), offset.Z);
        DamageNumberManager.Instance.ShowNumber(
            new(place, value, style, symbol, AppendShieldIcon: isShield, AdditionalYOffset: offset.Y)
        );
    }
}
