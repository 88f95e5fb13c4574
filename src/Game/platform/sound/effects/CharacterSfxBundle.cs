namespace Audio.SFX;

/// <summary>The voice of a hero, of a family of enemies or of a thing.</summary>
[Folder("audio/voices", Many = true)]
public sealed class CharacterSfxBundle : ContentRecord
{
    /// <summary>Who comes down from above is heard as it strikes. All others are heard as they swing.</summary>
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
