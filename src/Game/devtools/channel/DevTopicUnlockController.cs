using Engine;

/// <summary>
/// A hidden gesture in the camp switches the account to the developers' channel, or back: a few steps in the settings,
/// and after they are closed a few directions. The gesture protects nothing: the server decides who may switch.
/// </summary>
public sealed class DevTopicUnlockController : Singleton<DevTopicUnlockController>
{
    const float SettingsSequenceTimeoutSeconds = 12,
        DirectionSequenceTimeoutSeconds = 20;

    /// <summary>The steps to take in the open settings, one after the other.</summary>
    public required SettingsStep[] settings;

    /// <summary>The directions to hold after the settings were closed, one after the other.</summary>
    public required DirectionToken[] directions;
    public required Template badge;

    readonly HeldDirections _held = new();
    GestureStage _stage;
    double _endsAt;
    int _next;
    bool _mustLetGo;

    enum GestureStage
    {
        Idle,
        Settings,

        /// <summary>All steps were taken, and the settings are still open.</summary>
        Closing,
        Directions,
    }

    static bool IsInCamp => GameManager.Instance.CurrentState == GameManager.GameState.Camp;

    internal ChannelSwitch Switch { get; private set; } = null!; // Set in Created, before anybody can ask.

    public static void NotifySettingsOpened() => Instance.Begin();

    public static void NotifySettingsClosed() => Instance.EndSettings();

    public static void NotifyVibrationChanged(bool isOn) =>
        Instance.Take(isOn ? SettingsStep.VibrationOn : SettingsStep.VibrationOff);

    public static void NotifyUidCopied() => Instance.Take(SettingsStep.CopyUid);

    public static void NotifyVirtualMoveStart(Direction direction) => Instance._held.Set(direction, isHeld: true);

    public static void NotifyVirtualMoveCancel(Direction direction) => Instance._held.Set(direction, isHeld: false);

    protected override void Created()
    {
        base.Created();
        if (IsAlive)
            Switch = new(this, badge);
    }

    protected override void Update()
    {
        if (_stage == GestureStage.Idle)
            return;
        bool hasLeft = _stage == GestureStage.Directions && !IsInCamp;
        if (hasLeft || Clock.RealTime > _endsAt)
            Reset();
        else if (_stage == GestureStage.Directions)
            Read(_held.Read(Game.Of<Input>()));
    }

    void Begin()
    {
        if (!IsInCamp)
            return;
        GoTo(GestureStage.Settings, SettingsSequenceTimeoutSeconds);
        Log.Info("[DevTopicUnlock] settings sequence armed");
    }

    void Take(SettingsStep step)
    {
        if (_stage == GestureStage.Settings && settings[_next] == step)
        {
            _endsAt = Clock.RealTime + SettingsSequenceTimeoutSeconds;
            if (++_next == settings.Length)
                _stage = GestureStage.Closing;
        }
        // A player may copy his number at any time, so this alone doesn't end the gesture.
        else if (step != SettingsStep.CopyUid)
            Reset();
    }

    void EndSettings()
    {
        if (_stage != GestureStage.Closing)
        {
            Reset();
            return;
        }
        GoTo(GestureStage.Directions, DirectionSequenceTimeoutSeconds);
        Log.Info("[DevTopicUnlock] direction sequence armed");
    }

    /// <summary>A direction that is held counts once. The next one counts only after all were let go.</summary>
    void Read(DirectionToken token)
    {
        if (token == DirectionToken.None)
        {
            _mustLetGo = false;
            return;
        }
        if (_mustLetGo)
            return;
        if (token == directions[_next])
        {
            _mustLetGo = true;
            if (++_next < directions.Length)
                return;
            Reset();
            Switch.Ask();
        }
        // When left and right are wanted together, one of them is held first.
        else if (
            directions[_next] != DirectionToken.LeftRight
            || token is not (DirectionToken.Left or DirectionToken.Right)
        )
            Reset();
    }

    void Reset() => GoTo(GestureStage.Idle, 0);

    void GoTo(GestureStage stage, float seconds)
    {
        _stage = stage;
        _endsAt = Clock.RealTime + seconds;
        _next = 0;
        _mustLetGo = true;
        _held.Clear();
    }
}

public enum SettingsStep
{
    CopyUid,
    VibrationOff,
    VibrationOn,
}
