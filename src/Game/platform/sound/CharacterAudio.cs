using System.Numerics;
using Engine;

namespace Audio.SFX;

/// <summary>The voice of a hero or an enemy. Each call tells whether there was a sound for it; so far there is none.</summary>
public partial class CharacterAudio : Component
{
    /// <summary>Where its sounds come from; left out, the object itself.</summary>
    public SceneObject? origin;

    public SceneObject Origin => origin ?? Object;

    public bool PlayAttackSound() => false;
    public bool PlayHitSound() => false;
    public bool PlayDeathSound() => false;
    public bool PlaySkillChargeSound() => false;
    public bool PlayChargeReadySound() => false;
    public bool PlaySkillSound() => false;
    public bool PlaySkillHitSound() => false;
    public bool PlayMoveSound() => false;
    public bool PlayDropSound() => false;
    public bool PlaySummonCancelSound() => false;
    public bool PlayProjectileLandSound(Vector2? worldPosition = null) => false;

    // Sounds that only some bosses have, by their own words.
    public bool PlayGorgonSound(string key, Vector2? worldPosition = null) => false;
    public bool PlayVoidKnightSound(string key, Vector2? worldPosition = null) => false;
    public bool PlayBossPatternSound(string key, Vector2? worldPosition = null) => false;

    public static bool TryPlayGorgonSound(SceneObject? casterRoot, string key, Vector2 worldPosition) => On(casterRoot)?.PlayGorgonSound(key, worldPosition) ?? false;
    public static bool TryPlayVoidKnightSound(SceneObject? casterRoot, string key, Vector2 worldPosition) => On(casterRoot)?.PlayVoidKnightSound(key, worldPosition) ?? false;
    public static bool TryPlayBossPatternSound(SceneObject? casterRoot, string key, Vector2 worldPosition) => On(casterRoot)?.PlayBossPatternSound(key, worldPosition) ?? false;
    public static bool TryPlayProjectileLandAt(SceneObject? casterRoot, Vector2 worldPosition) => On(casterRoot)?.PlayProjectileLandSound(worldPosition) ?? false;

    /// <summary>For the words of animation clips; an empty one means death.</summary>
    public bool PlaySound(string key = "") => false;

    static CharacterAudio? On(SceneObject? root) => root?.GetInChildren<CharacterAudio>(alsoInactive: true);
}
