using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// Bosses have their own sounds for the start and for each hit of an attack. They are found by the attack's name.
/// </summary>
public partial class Enemy
{
    /// <param name="phase">"start", then "fire", "fire2", "fire3"...</param>
    public virtual string GetBossPatternAttackSfxKey(AttackData attackData, string phase) =>
        BuildBossAttackKey(attackData, phase);

    public override void OnAttackTiming()
    {
        if (AttackInHand is { } attack)
        {
            PlayPatternSfx(attack, attackTimingIndex < 1 ? "fire" : $"fire{attackTimingIndex + 1}");
            if (Voice is { bundle.isHeardAsItStrikes: true })
                After(attack.colliderData.SecondsToHit, PlayStrike);
        }
        base.OnAttackTiming();
    }

    protected static string BuildBossAttackKey(AttackData attackData, string phase) =>
        $"{NormalizeBossSfxKey(attackData.Name)}.{phase}";

    /// <summary>The names of attacks contain characters that the keys of sounds don't have.</summary>
    protected static string NormalizeBossSfxKey(string value) =>
        string.Concat(value.Replace("+", "Plus").Where(static letter => !" _-().".Contains(letter)));

    /// <summary>For a sound that his record has to have.</summary>
    protected bool PlayBossPatternSfx(string key, Vector2? worldPosition = null) =>
        Expect(CharacterAudio.TryPlayBossPatternSound(Object, key, worldPosition ?? Object.Position), key);

    /// <summary>A wrong name would else be a silence that nobody notices.</summary>
    protected bool Expect(bool isHeard, string key)
    {
        if (!isHeard)
            Log.Error($"{enemyType} has no sound \"{key}\"");
        return isHeard;
    }

    void PlayStrike()
    {
        if (!IsDie)
            TryPlayAttackSound();
    }

    void PlayPatternSfx(AttackData attack, string phase)
    {
        // Most enemies have no such sounds, so building a key for each hit would be wasted. Those who do have them only
        // for some of their attacks.
        if (Voice is { bossPatternBundle: not null } voice)
            voice.PlayBossPatternSound(GetBossPatternAttackSfxKey(attack, phase), Object.Position);
    }
}
