using Engine;

/// <summary>
/// How early a tap may come during a step or blow and still be carried out after it: from this part of the action on. 0
/// keeps every tap, 1 keeps none. Clicks and steps out of the red are always kept.
/// </summary>
public static class InputBufferSettings
{
    public const string PlayerPrefsKey = "control_input_buffer_threshold";

    public static float Threshold
    {
        get => Math.Clamp(Game.Of<KeyValueStore>().GetFloat(PlayerPrefsKey), 0, 1);
        set
        {
            KeyValueStore store = Game.Of<KeyValueStore>();
            store.SetFloat(PlayerPrefsKey, Math.Clamp(value, 0, 1));
            store.FlushSoon();
        }
    }

    /// <summary>Whether what the player decides now counts once the hero is free.</summary>
    public static bool Keeps(Player hero) =>
        hero.CurrentState is CharacterState.Moving or CharacterState.Attacking
            ? CanBufferDuringAction(hero.TimeInCurrentAction, hero.CurrentActionDuration, Threshold)
            : Threshold == 0 || hero.CurrentState == CharacterState.Casting || hero.IsActionEnable();

    public static bool CanBufferDuringAction(float elapsed, float duration, float threshold)
    {
        if (threshold <= 0)
            return true;
        return threshold < 1 && duration > 0 && elapsed >= threshold * duration;
    }
}
