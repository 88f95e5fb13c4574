/// <summary>A hero or an enemy who takes star dust can't be hurt for a while.</summary>
public sealed class StarDustItem : Item
{
    const float BlinkSeconds = 0.1f;

    public float invincibilityDuration = 2;

    public StarDustItem() => pickupTarget = PickupTargetType.AllCharacters;

    /// <summary>Makes the item for one heap of dust, which protects for that long.</summary>
    public StarDustItem For(float seconds)
    {
        var dust = (StarDustItem)MemberwiseClone();
        dust.invincibilityDuration = seconds;
        return dust;
    }

    protected override void Take(Pickup found)
    {
        base.Take(found);
        ApplyEffect(found.By);
    }

    public override void OnGenericPickup(Character character) => ApplyEffect(character);

    void ApplyEffect(Character character)
    {
        character.HealthSystem.ApplyImmortal(invincibilityDuration);
        character.StartBlinkEffect(invincibilityDuration, BlinkSeconds);
    }
}
