using Audio.BGM;
using Audio.SFX;
using Engine;

/// <summary>
/// Everything that sounds goes through here. This file holds its life and the music; effects, the sources that play
/// them and the player's volumes have files of their own.
/// </summary>
public partial class SoundManager : Singleton<SoundManager>
{
    public required SoundDatabase soundDatabase;
    public required BgmCatalogAsset bgmCatalog;
    public bool logMissingEvents = true;

    SoundMixer _mixer = null!; // Created sets both, except in a second manager, which is destroyed there.
    BgmFxFilter _sfxBusFx = null!;
    BgmDirector? _bgmDirector;
    int _fullscreenAdAudioPauseDepth;
    bool _initialized;

    public BgmDirector BgmDirector => _bgmDirector ??= MakeDirector();
    public BgmCatalogAsset BgmCatalog => bgmCatalog;

    // For games that play music of their own.
    public SoundSource LocalPreviewBgmSourceA { get; private set; } = null!; // Made when it is created.
    public SoundSource LocalPreviewBgmSourceB { get; private set; } = null!;
    public SoundGroup LocalPreviewSfxMixerGroup => SoundGroup.Effects;

    public BgmState GetBgmState() => BgmDirector.CurrentState;

    public void RaiseBgmEvent(BgmEvent happened, BgmContext context) => BgmDirector.Raise(happened, context);

    // All sound waits while an advertisement fills the screen; they can overlap.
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
        LocalPreviewBgmSourceA = new SoundSource(_mixer, SoundGroup.Music);
        LocalPreviewBgmSourceB = new SoundSource(_mixer, SoundGroup.Music);
        Game.Application.Paused += WaitOrSound;
        Game.Application.Resumed += WaitOrSound;
        WaitOrSound();
        TakeStoredVolumes();
        SaveLoadDataManager.OnInitialized += Initialized;
    }

    /// <summary>This manager is made before the others, and lives as long as they do.</summary>
    protected override void Started()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomExit += RoomExit;
        events.OnRoomEnter += RoomEnter;
    }

    protected override void Update()
    {
        _sfxBusFx.Step();
        ReturnEndedEmitters();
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
        StopAllSfx();
        LocalPreviewBgmSourceA.Stop();
        LocalPreviewBgmSourceB.Stop();
        // The mixer lives on with the next game.
        _fullscreenAdAudioPauseDepth = 0;
        WaitOrSound();
        base.Destroyed();
    }

    /// <summary>
    /// An advertisement that ends while the game is minimised mustn't wake it, nor the window an advertisement.
    /// </summary>
    void WaitOrSound() => _mixer.IsPaused = _fullscreenAdAudioPauseDepth > 0 || Game.Application.IsPaused;

    /// <summary>Once the save is there: the player's volumes, and the first music.</summary>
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
        // An account may bring louder music than he has here.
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

    /// <summary>The opening tells its story without effects until it says otherwise.</summary>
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
        // The music of the room before goes on, and rises again if the way here has faded it out.
        if (!RoomMusic.HasOwn(room.roomType))
            BgmDirector.EndFadeOut();
    }
}
