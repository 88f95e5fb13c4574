/*
 * Shows a mode's description on the popup canvas for a few seconds when the first room of a run
 * starts. Enabled and Disabled add and remove the handlers of the two room events. RoomStarts
 * decides whether there is anything to tell and launches Co_Tell, whose routine is kept in
 * _telling so that a room exit or a new start can stop it. Co_Tell fills the panel, waits, and
 * clears it again.
 */
using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>Says in the first moments of a special mode what to do, how long it takes and what it pays.</summary>
public sealed class ModeBriefing : Component
{
    public float seconds = 8;

    Routine? _telling;

    /// <summary>
    /// What to do in a mode, without the line about rewards: screens show those by themselves. Empty without a text.
    /// </summary>
    public static string WhatToDo(GameModeType mode) =>
        Game.Of<Texts>().Find($"mode.about.{mode}") is { } about
            ? string.Join('\n', about.Split('\n').Where(static line => !line.Contains("{1}", StringComparison.Ordinal)))
                .Replace("{0}", $"{BossClock.LimitOfGoldenGhoul}", StringComparison.Ordinal)
            : "";

    protected override void Enabled()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomStart += RoomStarts;
        events.OnRoomExit += RoomLeft;
    }

    protected override void Disabled()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomStart -= RoomStarts;
        events.OnRoomExit -= RoomLeft;
    }

    void RoomStarts(Room room)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // Only floor 0 of a run passes. In a classic run the segment must also be the first: with
        // currentSegmentIndex at 1, even floor 0 tells nothing.
        if (
            room.floor != 0
            || GameManager.Instance.CurrentState != GameManager.GameState.InRun
            || save.Progress.classicRun is { currentSegmentIndex: > 0 }
        )
            return;
        GameModeType mode = save.CurrentGameMode;
        if (Game.Of<Texts>().Find($"mode.about.{mode}") is null)
            return;
        // A telling that still waits would blank the new text at its end, so it stops first.
        _telling?.Stop();
        _telling = Run(Co_Tell(mode));
    }

    void RoomLeft(Room room) => _telling?.Stop();

    IEnumerator Co_Tell(GameModeType mode)
    {
        PopupCanvasManager panel = PopupCanvasManager.Instance;
        // {0} becomes the time limit and {1} the rewards, whose line WhatToDo leaves out.
        panel.SetEventModeDescription(
            Game.Of<Texts>().Format($"mode.about.{mode}", BossClock.LimitOfGoldenGhoul, Rewards())
        );
        try
        {
            yield return Wait.Seconds(seconds);
        }
        finally
        {
            panel.SetEventModeDescription("");
            // Waves have more to say.
            WaveModeManager.Instance.Describe();
        }
    }

    /// <summary>
    /// The run is captured as if it were already won, so the text names what a victory pays.
    /// </summary>
    static string Rewards() =>
        string.Join(
            ", ",
            RunRewards
                .Build(
                    RunOutcome.Capture(SaveLoadDataManager.Instance, StageManager.Instance, isVictory: true),
                    StageManager.Instance
                )
                .Select(reward =>
                    Game.Of<Texts>().Format("mode.reward", ExchangeGoods.Sign(reward.itemType), reward.amount)
                )
        );
}
