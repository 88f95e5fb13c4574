using Audio.BGM;
using Audio.SFX;
using Engine;

/// <summary>
/// Everything that sounds goes through here. This file holds the life cycle and the music; the effects and the player's
/// volumes have files of their own.
/// </summary>
public partial class SoundManager : Singleton<SoundManager>
{
    public required SoundDatabase soundDatabase;
    public required BgmCatalogAsset bgmCatalog;
    public bool logMissingEvents = true;

    /// <summary>How many idle sources are kept for later effects.</summary>
    public int pooledEmitterCapacity = 48;

    SoundMixer _mixer = null!; // Created sets these three, except in a second manager, which is destroyed there.
    BgmFxFilter _sfxBusFx = null!;
    SfxEmitters _emitters = null!;
    BgmDirector? _bgmDirector;
    int _fullscreenAdAudioPauseDepth;
    bool _initialized;

    public BgmDirector BgmDirector => _bgmDirector ??= MakeDirector();
    public BgmCatalogAsset BgmCatalog => bgmCatalog;

    // For parts of the game that play music of their own.
    public SoundSource LocalPreviewBgmSourceA { get; private set; } = null!; // Made when it is created.
    public SoundSource LocalPreviewBgmSourceB { get; private set; } = null!;
    public SoundGroup LocalPreviewSfxMixerGroup => SoundGroup.Effects;

    public BgmState GetBgmState() => BgmDirector.CurrentState;

    public void RaiseBgmEvent(BgmEvent happened, BgmContext context) => BgmDirector.Raise(happened, context);

    // All sound pauses while an advertisement fills the screen. Advertisements can overlap, so they are counted.
    public void NotifyFullscreenAdPresented()
    {
        _fullscreenAdAudioPauseDepth++;
        WaitOrSound();
    }

    public void NotifyFullscreenAdEnded()
    {
        if (_fullscreenAdAudioPauseDepth > 0)
            _fullscreenAdAudioPauseDepth--;
        WaitOrSound();
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        _mixer = Game.Of<SoundMixer>();
        _sfxBusFx = new BgmFxFilter(Clock);
        _emitters = new SfxEmitters(_mixer, _sfxBusFx, pooledEmitterCapacity);
        LocalPreviewBgmSourceA = new SoundSource(_mixer, SoundGroup.Music);
        LocalPreviewBgmSourceB = new SoundSource(_mixer, SoundGroup.Music);
        Game.Application.Paused += WaitOrSound;
        Game.Application.Resumed += WaitOrSound;
        WaitOrSound();
        TakeStoredVolumes();
        SaveLoadDataManager.OnInitialized += Initialized;
    }

    /// <summary>
    /// Subscribes only here, since the other managers are created after this one. It lives as long as they do, so it
    /// never unsubscribes.
    /// </summary>
    protected override void Started()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomExit += RoomExit;
        events.OnRoomEnter += RoomEnter;
    }

    protected override void Update()
    {
        _sfxBusFx.Step();
        _emitters.ReturnEnded();
    }

    protected override void LateUpdate()
    {
        if (Game.Drawing.Camera is { } camera && _mixer.Ear != camera.Object.Position)
            _mixer.Ear = camera.Object.Position;
    }

    protected override void Destroyed()
    {
        if (_mixer is null)
            return;
        Game.Application.Paused -= WaitOrSound;
        Game.Application.Resumed -= WaitOrSound;
        SaveLoadDataManager.OnInitialized -= Initialized;
        _emitters.StopAll();
        LocalPreviewBgmSourceA.Stop();
        LocalPreviewBgmSourceB.Stop();
        // The next game uses the same mixer.
        _fullscreenAdAudioPauseDepth = 0;
        WaitOrSound();
        base.Destroyed();
    }

    /// <summary>
    /// Pauses all sound while the game is minimised or an advertisement fills the screen. Each of the two is reason
    /// enough, so neither may end the pause of the other.
    /// </summary>
    void WaitOrSound() => _mixer.IsPaused = _fullscreenAdAudioPauseDepth > 0 || Game.Application.IsPaused;

    /// <summary>Called once the save is loaded: sets the player's volumes and starts the first music.</summary>
    void Initialized()
    {
        if (_initialized)
            return;
        _initialized = true;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        LocalData local = save.Local;
        TakeOverOldVolume();
        float heard = _mixer.GetVolume(SoundGroup.Music);
        SetBGMVolume(local.bgmVolume);
        SetSFXVolume(local.sfxVolume);
        SetUIVolume(local.sfxVolume);
        SetBGMMute(!local.isBgmOn);
        SetSFXMute(!local.isSfxOn);
        SetUIMute(!local.isSfxOn);
        // The save may bring louder music than this device has played so far.
        FadeMusicIn(heard);
        if (IsFirstOpening())
            SetSfxSuppressed(true);
        if (local.isBgmOn && save.CurrentStage != StageType.Tutorial)
            RaiseBgmEvent(BgmEvent.AppBoot, default);
    }

    /// <summary>
    /// Older versions had one volume for all, which was shown but not heard. Today's two volumes begin where it stood.
    /// </summary>
    void TakeOverOldVolume()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        float old = GetMasterVolume();
        if (old == 1)
            return;
        save.Local.bgmVolume *= old;
        save.Local.sfxVolume *= old;
        SetMasterVolume(1);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>
    /// Whether the game begins with its opening, which tells the story without sound effects until it switches them on.
    /// </summary>
    static bool IsFirstOpening() =>
        SaveLoadDataManager.Instance
            is { Server.tutorialDone: false, Local.initialCharacterSelected: false, CurrentStage: var stage }
        && (stage == StageType.Tutorial || TutorialManager.Instance.IsTutorialActive);

    BgmDirector MakeDirector()
    {
        BgmDirector director = new SceneObject("BgmDirector", Object).Add<BgmDirector>();
        director.Initialize(_mixer, bgmCatalog);
        director.FxPresetApplied += MirrorOnEffects;
        return director;
    }

    void MirrorOnEffects(BgmFxPreset preset) => _sfxBusFx.Apply(preset);

    void RoomExit(Room room) => StopAllWorldPooledSfxEmitters();

    void RoomEnter(Room room)
    {
        // Rooms without music of their own keep that of the last room. It rises again if it was faded out on the way.
        if (!RoomMusic.HasOwn(room.roomType))
            BgmDirector.EndFadeOut();
    }
}
