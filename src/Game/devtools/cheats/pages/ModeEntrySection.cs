using Engine;

/// <summary>Enters special modes as players do: with a level, a stake and its price.</summary>
public sealed class ModeEntrySection
{
    static readonly IReadOnlyList<int> _levels = [1, 2, 3, 5, 8, 10, 13, 15];

    int _level = 1,
        _stake = 1;

    public void Write(CheatPanel panel)
    {
        panel.Title("cheat.modes");
        panel.Note("cheat.modes.about");
        if (panel.Button("cheat.modes.list"))
            OpenList(panel);
        panel.Across(_levels.Count / 2);
        foreach (int level in _levels)
            if (panel.Choice("cheat.modes.level", level == _level, more: null, level))
                _level = level;
        panel.Across(ModeEntry.HighestMultiplier);
        for (int stake = 1; stake <= ModeEntry.HighestMultiplier; stake++)
            if (panel.Choice("cheat.modes.stake", stake == _stake, more: null, stake))
                _stake = stake;
        panel.Across(2);
        foreach (GameModeType mode in ModeTrial.Modes)
            if (panel.TallButton("cheat.modes.enter", mode, ModeTrial.PriceOf(mode, _stake)))
                Enter(panel, mode);
    }

    /// <summary>Opens the list of modes for an account that has come far enough for all of them.</summary>
    static void OpenList(CheatPanel panel)
    {
        const int Stages = 20,
            Astra = 2 * AstraLevels.ForGift;
        ServerAuthorityData server = SaveLoadDataManager.Instance.Server;
        server.highestNormalStageCleared = Math.Max(server.highestNormalStageCleared, Stages);
        server.astraAttackLevel = Math.Max(server.astraAttackLevel, Astra);
        server.RefreshEventModeUnlocks();
        panel.Close();
        PopupCanvasManager.Instance.OpenEventModePopup();
    }

    /// <summary>Closes the panel first, since play is paused behind it.</summary>
    void Enter(CheatPanel panel, GameModeType mode)
    {
        panel.Close();
        ModeTrial.Enter(mode, _level, _stake).Watch("entering a special mode");
    }
}
