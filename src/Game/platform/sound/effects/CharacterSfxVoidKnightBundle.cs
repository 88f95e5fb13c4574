/*
 * Turns the names used by the Void Knight's attacks and animations into sounds. TryPlay cleans up
 * the name, Resolve finds the slot, and the slot itself plays at the given place or reports that
 * it has no clip.
 */
using System.Numerics;

namespace Audio.SFX;

/// <summary>
/// Sounds for the Void Knight, by the names that its attacks and animations call. The game has no such record: this
/// boss has a <see cref="CharacterSfxBossPatternBundle"/>, as other bosses do.
/// </summary>
[Folder("audio/void-knight")]
public sealed class CharacterSfxVoidKnightBundle : ContentRecord
{
    /// <summary>
    /// A slot left null silences all its names; no other slot stands in for it.
    /// </summary>
    public CharacterSfxSlot? encounter,
        hit,
        death,
        move,
        drop,
        normalSlash,
        voidBurstCharge,
        voidBurstCast,
        voidBurstFollowup,
        crossLaserCharge,
        crossLaserFire,
        wideLaserCharge,
        wideLaserFire,
        mapThunderWarn,
        mapThunderStrike;

    public bool TryPlay(string key, Vector2 worldPosition) =>
        Resolve(key.Trim().ToLowerInvariant())?.TryPlay(worldPosition) ?? false;

    /// <summary>
    /// Several names may share a slot: "skill" and "skillcast" both give voidBurstCast, but
    /// "skillhit" gives voidBurstFollowup.
    /// </summary>
    CharacterSfxSlot? Resolve(string key) =>
        key switch
        {
            "encounter" or "intro" => encounter,
            "hit" => hit,
            "death" or "dead" or "die" => death,
            "move" => move,
            "drop" => drop,
            "normalslash" or "attack" or "normalattack" => normalSlash,
            "voidburstcharge" or "skillcharge" => voidBurstCharge,
            "voidburstcast" or "skill" or "skillcast" => voidBurstCast,
            "voidburstfollowup" or "skillfollowup" or "skillhit" => voidBurstFollowup,
            "crosslasercharge" or "skill2charge" => crossLaserCharge,
            "crosslaserfire" or "skill2fire" => crossLaserFire,
            "widelasercharge" or "skill3charge" => wideLaserCharge,
            "widelaserfire" or "skill3fire" => wideLaserFire,
            "mapthunderwarn" or "mapwarn" => mapThunderWarn,
            "mapthunderstrike" or "mapthunderhit" or "maphit" => mapThunderStrike,
            _ => null,
        };
}
