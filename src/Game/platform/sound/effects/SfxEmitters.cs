using System.Numerics;
using Engine;

namespace Audio.SFX;

/// <summary>
/// The sources that play sound effects. However a sound ends, its source comes back here and no longer counts as
/// playing.
/// </summary>
/// <param name="mostIdle">How many idle sources are kept for later sounds.</param>
sealed class SfxEmitters(SoundMixer mixer, BGM.BgmFxFilter filter, int mostIdle)
{
    readonly List<Emitter> _busy = [];
    readonly Stack<Emitter> _idle = [];
    readonly Dictionary<SfxId, int> _playingById = [];

    public int Playing => _busy.Count;

    /// <summary>The clip that began last; null when none plays.</summary>
    public SoundClip? Newest => _busy.Count > 0 ? _busy[^1].Source.Clip : null;

    public int CountOf(SfxId id) => _playingById.GetValueOrDefault(id);

    /// <param name="worldPosition">Null for sounds that belong to no room.</param>
    /// <param name="counted">The effect whose playing sounds are counted; None if their number doesn't matter.</param>
    public void Start(
        SoundClip clip,
        SfxChannel channel,
        Vector2? worldPosition,
        float spatialBlend,
        float volume,
        float pitch = 1,
        SfxId counted = SfxId.None
    )
    {
        if (!_idle.TryPop(out Emitter? emitter))
            emitter = new Emitter(new SoundSource(mixer, SoundGroup.Effects));
        emitter.Counted = counted;
        emitter.IsInRoom = worldPosition is not null;
        if (counted != SfxId.None)
            _playingById[counted] = CountOf(counted) + 1;
        _busy.Add(emitter);

        SoundSource source = emitter.Source;
        source.Group = channel switch
        {
            SfxChannel.UI => SoundGroup.Interface,
            SfxChannel.SFX_NoBgmFxMirror => SoundGroup.UnfilteredEffects,
            _ => SoundGroup.Effects,
        };
        if (channel == SfxChannel.SFX_NoBgmFxMirror)
            source.Filter = null;
        else
            filter.RegisterSource(source);
        source.Place = worldPosition ?? Vector2.Zero;
        source.PlaceShare = spatialBlend;
        source.Volume = volume;
        source.Pitch = pitch;
        source.Clip = clip;
        source.Play();
    }

    /// <summary>Ends all effects that have a place in the room. The others go on.</summary>
    public void StopInRoom()
    {
        for (int i = _busy.Count - 1; i >= 0; i--)
            if (_busy[i].IsInRoom)
                Return(i);
    }

    public void StopAll()
    {
        while (_busy.Count > 0)
            Return(_busy.Count - 1);
    }

    public void ReturnEnded()
    {
        for (int i = _busy.Count - 1; i >= 0; i--)
            if (!_busy[i].Source.IsPlaying)
                Return(i);
    }

    void Return(int place)
    {
        Emitter emitter = _busy[place];
        _busy.RemoveAt(place);
        if (emitter.Counted != SfxId.None)
            _playingById[emitter.Counted]--;
        emitter.Source.Stop();
        emitter.Source.Clip = null;
        if (_idle.Count < mostIdle)
            _idle.Push(emitter);
    }

    sealed class Emitter(SoundSource source)
    {
        public SoundSource Source => source;
        public SfxId Counted;
        public bool IsInRoom;
    }
}
