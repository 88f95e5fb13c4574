namespace Audio.SFX;

/// <summary>The voice of a hero, of a family of enemies or of a thing.</summary>
[Folder("audio/voices", Many = true)]
public sealed class CharacterSfxBundle : ContentRecord
{
    /// <summary>
    /// Whether an attack is heard when it strikes, as with enemies that come down from above. All others are heard when
    /// they begin to swing.
    /// </summary>
    public bool isHeardAsItStrikes;

    public CharacterSfxSlot? attack,
        hit,
        death,
        skillCharge,
        chargeReady,
        skill,
        skillHit,
        move,
        drop,
        summonCancel,
        projectileLand;
}
