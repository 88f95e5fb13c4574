/*
 * Plays the Gorgon's sounds by name. TryPlay normalises the name, Resolve picks the slot that
 * belongs to it, and the slot plays its clip at the given place. Apart from the slots, nothing is
 * kept between calls.
 */
using System.Numerics;

namespace Audio.SFX;

/// <summary>The sounds that only the Gorgon has, by the names that its attacks and animations call.</summary>
[Folder("audio/gorgon")]
public sealed class CharacterSfxGorgonBundle : ContentRecord
{
    public CharacterSfxSlot? attack,
        hit,
        death,
        move,
        diggerCharge,
        diggerReady,
        diggerCast,
        diggerHit,
        snakeEyeCharge,
        snakeEyeReady,
        snakeEyeCast,
        snakeEyeHit,
        poisonFloorWarn,
        poisonFloorHit;

    /// <summary>
    /// False when the name is unknown, its slot is null or the slot has no clip, so a missing sound
    /// simply stays silent.
    /// </summary>
    public bool TryPlay(string key, Vector2 worldPosition) =>
        Resolve(key.Trim().ToLowerInvariant())?.TryPlay(worldPosition) ?? false;

    /// <summary>
    /// Expects a trimmed key in lower case: " Skill1Cast " arrives as "skill1cast" and gives
    /// diggerCast. A name written here with a capital would never match.
    /// </summary>
    CharacterSfxSlot? Resolve(string key) =>
        key switch
        {
            "attack" or "atk" => attack,
            "hit" => hit,
            "death" or "dead" or "die" => death,
            "move" => move,
            "diggercharge" or "skill1charge" => diggerCharge,
            "diggerready" or "skill1ready" => diggerReady,
            "diggercast" or "skill1cast" or "snakefangcast" => diggerCast,
            "diggerhit" or "skill1hit" or "snakefanghit" => diggerHit,
            "snakeeyecharge" or "skill2charge" => snakeEyeCharge,
            "snakeeyeready" or "skill2ready" => snakeEyeReady,
            "snakeeyecast" or "skill2cast" => snakeEyeCast,
            "snakeeyehit" or "skill2hit" => snakeEyeHit,
            "poisonfloorwarn" or "mappoisonwarn" or "mapwarn" => poisonFloorWarn,
            "poisonfloorhit" or "mappoisonhit" or "maphit" => poisonFloorHit,
            _ => null,
        };
}
