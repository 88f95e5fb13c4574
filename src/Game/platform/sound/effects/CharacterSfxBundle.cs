using Engine;

namespace Audio.SFX;

/// <summary>The voice of a hero or of a family of enemies.</summary>
[Folder("audio/voices", Many = true)]
public sealed class CharacterSfxBundle : ContentRecord
{
    public CharacterSfxSlot? attack, hit, death, skillCharge, chargeReady, skill, skillHit, move, drop, summonCancel, projectileLand;
}
