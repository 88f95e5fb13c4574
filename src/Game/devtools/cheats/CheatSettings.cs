using Engine;
using OutGame.Auth;

/// <summary>
/// Switches for developers, which are kept until the game closes. For everybody else they are always off.
/// </summary>
public static class CheatSettings
{
    [Flags]
    enum Switch
    {
        Menu = 1,
        Energy = 2,
        Shield = 4,
        NoTutorial = 8,
        Invincible = 16,
    }

    public static bool EnableCheatMenu
    {
        get => Has(Switch.Menu);
        set => Set(Switch.Menu, value);
    }
    public static bool CheatInfiniteEnergy
    {
        get => Has(Switch.Energy);
        set => Set(Switch.Energy, value);
    }
    public static bool CheatShieldExtra50PctMaxHp
    {
        get => Has(Switch.Shield);
        set => Set(Switch.Shield, value);
    }
    public static bool SkipTutorial
    {
        get => Has(Switch.NoTutorial);
        set => Set(Switch.NoTutorial, value);
    }
    public static bool CheatGodMode
    {
        get => Has(Switch.Invincible);
        set => Set(Switch.Invincible, value);
    }

    /// <summary>The stage that follows a run without a result; None for the camp, as usual.</summary>
    public static StageType BootStageOverride =>
        ReleaseChannelGate.AllowCheatMenu() ? Game.Own<State>().BootStage : StageType.None;

    public static void SetBootStageOverride(StageType stage)
    {
        if (ReleaseChannelGate.AllowCheatMenu())
            Game.Own<State>().BootStage = stage;
    }

    public static void ClearBootStageOverride() => SetBootStageOverride(StageType.None);

    // Heroes ask in each step. The switch is mostly off, and then the gate need not be asked.
    static bool Has(Switch one) => (Game.Own<State>().On & one) != 0 && ReleaseChannelGate.AllowCheatMenu();

    static void Set(Switch one, bool isOn)
    {
        // Or what was switched before would count as soon as a developer plays.
        if (!ReleaseChannelGate.AllowCheatMenu())
            return;
        State state = Game.Own<State>();
        state.On = isOn ? state.On | one : state.On & ~one;
    }

    sealed class State
    {
        public Switch On { get; set; } = Switch.Menu;
        public StageType BootStage { get; set; }
    }
}
