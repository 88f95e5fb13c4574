/*
 * Finds the sound for what a figure does by asking its bundles in turn until one returns true, so
 * a later bundle is only a fallback. Callers come in by a method for each action, by a word
 * through PlaySound, or by the static methods, which look for the voice below a caster's root.
 * Whatever is missing on the way, be it voice, bundle or slot, ends in false and not in an error.
 */
using System.Numerics;
using Engine;

namespace Audio.SFX;

/// <summary>
/// The voice of a hero or an enemy. Each method returns whether there was a sound to play. Sounds that only some bosses
/// have come before the usual ones.
/// </summary>
public class CharacterAudio : Component
{
    /// <summary>
    /// Each of these may be null; its lookup then gives false and the next one is asked.
    /// </summary>
    public CharacterSfxBundle? bundle;
    public CharacterSfxGorgonBundle? gorgonBundle;
    public CharacterSfxVoidKnightBundle? voidKnightBundle;
    public CharacterSfxBossPatternBundle? bossPatternBundle;

    /// <summary>Where its sounds come from; left out, the object itself.</summary>
    public SceneObject? origin;

    public SceneObject Origin => origin ?? Object;

    /// <summary>
    /// Read anew for each sound, so it follows a figure that moves.
    /// </summary>
    Vector2 Place => Origin.Position;

    public bool PlayAttackSound() => PlayBossSound("attack") || Play(bundle?.attack);

    public bool PlayHitSound() => PlayBossSound("hit") || Play(bundle?.hit);

    /// <summary>
    /// A boss pattern bundle without "death" tries "die" before the others get their turn.
    /// </summary>
    public bool PlayDeathSound() => PlayBossSound("death") || Play(bundle?.death);

    public bool PlayMoveSound() => PlayBossSound("move") || Play(bundle?.move);

    public bool PlayDropSound() => PlayBossPatternSound("drop") || PlayVoidKnightSound("drop") || Play(bundle?.drop);

    public bool PlaySkillChargeSound() => PlayBossPatternSound("skillCharge") || Play(bundle?.skillCharge);

    public bool PlayChargeReadySound() => PlayBossPatternSound("chargeReady") || Play(bundle?.chargeReady);

    public bool PlaySkillSound() => PlayBossPatternSound("skill") || Play(bundle?.skill);

    public bool PlaySkillHitSound() => PlayBossPatternSound("skillHit") || Play(bundle?.skillHit);

    public bool PlaySummonCancelSound() => PlayBossPatternSound("summonCancel") || Play(bundle?.summonCancel);

    /// <summary>
    /// Sounds where the projectile lands if that is given, otherwise at the figure.
    /// </summary>
    public bool PlayProjectileLandSound(Vector2? worldPosition = null) =>
        PlayBossPatternSound("projectileLand", worldPosition)
        || bundle?.projectileLand?.TryPlay(worldPosition ?? Place) == true;

    // Sounds that only some bosses have, by their names.
    public bool PlayGorgonSound(string key, Vector2? worldPosition = null) =>
        gorgonBundle?.TryPlay(key, worldPosition ?? Place) ?? false;

    public bool PlayVoidKnightSound(string key, Vector2? worldPosition = null) =>
        voidKnightBundle?.TryPlay(key, worldPosition ?? Place) ?? false;

    public bool PlayBossPatternSound(string key, Vector2? worldPosition = null) =>
        bossPatternBundle?.TryPlay(key, worldPosition ?? Place) ?? false;

    public static bool TryPlayGorgonSound(SceneObject casterRoot, string key, Vector2 worldPosition) =>
        On(casterRoot)?.PlayGorgonSound(key, worldPosition) ?? false;

    public static bool TryPlayBossPatternSound(SceneObject casterRoot, string key, Vector2 worldPosition) =>
        On(casterRoot)?.PlayBossPatternSound(key, worldPosition) ?? false;

    public static bool TryPlayProjectileLandAt(SceneObject casterRoot, Vector2 worldPosition) =>
        On(casterRoot)?.PlayProjectileLandSound(worldPosition) ?? false;

    /// <summary>
    /// Plays the sound of that name; an empty name means death. This is for others: the animations of the game call an
    /// <see cref="AnimationSoundEventDispatcher"/>.
    /// </summary>
    public bool PlaySound(string key = "")
    {
        // Trims only the ends: " ATK " becomes "atk", but "babyslime land" keeps its blank.
        key = key.Trim().ToLowerInvariant();
        if (key == "")
            key = "death";
        // Bosses are asked for the word as given, before other spellings are resolved.
        if (PlayGorgonSound(key) || PlayVoidKnightSound(key) || PlayBossPatternSound(key))
            return true;
        if (bundle is null)
            return false;
        // Other spellings lead to the usual methods, which ask the bosses once more by the main
        // name: "atk" fails above, then PlayAttackSound looks for "attack" and at last takes the
        // bundle's own slot.
        return key switch
        {
            "attack" or "atk" => PlayAttackSound(),
            "hit" => PlayHitSound(),
            "death" or "dead" or "die" => PlayDeathSound(),
            "move" => PlayMoveSound(),
            "drop" => PlayDropSound(),
            "skill" => PlaySkillSound(),
            "skillhit" => PlaySkillHitSound(),
            "skillcharge" or "charge" => PlaySkillChargeSound(),
            "chargeready" or "ready" => PlayChargeReadySound(),
            "summoncancel" or "summoncancelled" or "spawnercancel" => PlaySummonCancelSound(),
            "projectileland" or "land" or "fragmentland" or "babyslime land" => PlayProjectileLandSound(),
            _ => false,
        };
    }

    /// <summary>
    /// The order decides which boss bundle wins if several know the name.
    /// </summary>
    bool PlayBossSound(string key) => PlayBossPatternSound(key) || PlayVoidKnightSound(key) || PlayGorgonSound(key);

    bool Play(CharacterSfxSlot? slot) => slot?.TryPlay(Place) ?? false;

    /// <summary>
    /// Inactive children count too, so a caster's voice is found even while its object is switched
    /// off.
    /// </summary>
    static CharacterAudio? On(SceneObject root) => root.GetInChildren<CharacterAudio>(alsoInactive: true);
}
