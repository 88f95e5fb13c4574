/*
 * Keeps the player's wishes for the pad as floats in the key-value store, with no copy held here.
 * Each getter reads the store again, and each setter goes through Set, which writes first and then
 * raises Changed. ControllerAppearance answers that by reading the values back and laying out the
 * pad anew.
 */
using Engine;

/// <summary>How large, faint and far aside the player wants the pad.</summary>
public static class ControllerAppearanceSettings
{
    /// <summary>How far one press in the settings moves the pad, in canvas units.</summary>
    public const float PositionStep = 10;
    public const float MinScale = 0.5f,
        MaxWidthScale = 1.5f,
        MaxHeightScale = 1.3f,
        DefaultOpacity = 0.3f;

    /// <summary>
    /// Renaming a key orphans what players have saved, and Get then returns the usual value.
    /// </summary>
    const string WidthKey = "control_width_scale",
        HeightKey = "control_height_scale",
        OpacityKey = "control_opacity",
        OffsetKey = "control_horizontal_offset";

    public static event Action? Changed
    {
        add => Game.Own<Listeners>().Changed += value;
        remove => Game.Own<Listeners>().Changed -= value;
    }

    public static float Width
    {
        // Clamped on reading too, so a stored 2 still gives 1.5.
        get => Math.Clamp(Get(WidthKey, 1), MinScale, MaxWidthScale);
        set => Set((WidthKey, Math.Clamp(value, MinScale, MaxWidthScale)));
    }

    public static float Height
    {
        get => Math.Clamp(Get(HeightKey, 1), MinScale, MaxHeightScale);
        set => Set((HeightKey, Math.Clamp(value, MinScale, MaxHeightScale)));
    }

    public static float Opacity
    {
        // Zero is allowed: ControllerAppearance then shows a needed pad at DefaultOpacity.
        get => Math.Clamp(Get(OpacityKey, DefaultOpacity), 0, 1);
        set => Set((OpacityKey, Math.Clamp(value, 0, 1)));
    }

    public static float HorizontalOffset
    {
        // Unclamped, since the limit depends on the window; ControllerAppearance.Place applies it.
        get => Get(OffsetKey, 0);
        set => Set((OffsetKey, value));
    }

    public static void Reset() => Set((OffsetKey, 0), (WidthKey, 1), (HeightKey, 1), (OpacityKey, DefaultOpacity));

    static float Get(string key, float usual) => Game.Of<KeyValueStore>().GetFloat(key, usual);

    /// <summary>
    /// Takes several wishes at once, so Reset tells listeners once, after all four are written.
    /// </summary>
    static void Set(params ReadOnlySpan<(string Key, float Value)> wishes)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        foreach ((string key, float value) in wishes)
            store.SetFloat(key, value);
        store.FlushSoon();
        Game.Own<Listeners>().Tell();
    }

    sealed class Listeners
    {
        public event Action? Changed;

        public void Tell() => Changed?.Invoke();
    }
}
