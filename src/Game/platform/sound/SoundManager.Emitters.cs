using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// The sources that play effects. Each gives back its place and its count once, however its sound ends.
/// </summary>
public partial class SoundManager
{
    /// <summary>How many idle sources are kept.</summary>
    public int pooledEmitterCapacity = 48;

    readonly List<Emitter> _busyEmitters = [];
    readonly Stack<Emitter> _pooledEmitters = [];
    readonly Dictionary<SfxId, int> _activeSfxById = [];

    /// <summary>Ends all effects that have a place in the room. The others go on.</summary>
    public void StopAllWorldPooledSfxEmitters()
    {
        for (int i = _busyEmitters.Count - 1; i >= 0; i--)
            if (_busyEmitters[i].IsInRoom)
                Return(i);
    }

    void StopAllSfx()
    {
        while (_busyEmitters.Count > 0)
            Return(_busyEmitters.Count - 1);
    }

    int CountOf(SfxId id) => _activeSfxById.GetValueOrDefault(id);

    /// <param name="worldPosition">None for sounds that belong to no room.</param>
    /// <param name="counted">Whose number it adds to.</param>
    void Start(
        SoundClip clip,
        SfxChannel channel,
        Vector2? worldPosition,
        float spatialBlend,
        float volume,
        float pitch = 1,
        SfxId counted = SfxId.None
    )
    {
        if (!_pooledEmitters.TryPop(out Emitter? emitter))
            emitter = new Emitter(new SoundSource(_mixer, SoundGroup.Effects));
        emitter.Counted = counted;
        emitter.IsInRoom = worldPosition is not null;
        if (counted != SfxId.None)
            _activeSfxById[counted] = CountOf(counted) + 1;
        _busyEmitters.Add(emitter);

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
            _sfxBusFx.RegisterSource(source);
        source.Place = worldPosition ?? Vector2.Zero;
        source.PlaceShare = spatialBlend;
        source.Volume = volume;
        source.Pitch = pitch;
        source.Clip = clip;
        source.Play();
    }

    void ReturnEndedEmitters()
    {
        for (int i = _busyEmitters.Count - 1; i >= 0; i--)
            if (!_busyEmitters[i].Source.IsPlaying)
                Return(i);
    }

    void Return(int place)
    {
        Emitter emitter = _busyEmitters[place];
        _busyEmitters.RemoveAt(place);
        if (emitter.Counted != SfxId.None)
            _activeSfxById[emitter.Counted]--;
        emitter.Source.Stop();
        emitter.Source.Clip = null;
        if (_pooledEmitters.Count < pooledEmitterCapacity)
            _pooledEmitters.Push(emitter);
    }

    sealed class Emitter(SoundSource source)
    {
        public SoundSource Source => source;
        public SfxId Counted;
        public bool IsInRoom;
    }
}
