namespace Engine;

/// <summary>All clips that are being played, heard or not. Lives on the sound thread alone.</summary>
sealed class SoundVoices
{
    // Sounds that are too quiet to be heard keep their place, and come back when others end. A game never gets near
    // this number.
    const int MostPlaying = 512;

    // Those in use come first. The others wait behind them for their next clip.
    readonly SoundVoice[] _all = new SoundVoice[MostPlaying];
    long _order;

    public SoundVoices()
    {
        for (int i = 0; i < _all.Length; i++)
            _all[i] = new SoundVoice();
    }

    public int Count { get; private set; }

    public SoundVoice this[int place] => _all[place];

    ReadOnlySpan<SoundVoice> InUse => _all.AsSpan(0, Count);

    public void Obey(in SoundCommand command, long now)
    {
        command.Source.Heard = command.Settings;
        // A new play ends the one before it, but not the short clips beside it.
        if (command.Kind == SoundCommandKind.Stop || command.Play != 0)
            CutAll(command.Source, alsoShort: command.Kind == SoundCommandKind.Stop);
        if (command.Kind == SoundCommandKind.Play)
            Begin(command, now);
    }

    /// <summary>
    /// Decides which voices are heard. When there are too many, the quietest fall silent first, and of equals the
    /// oldest.
    /// </summary>
    public void ChooseHeard(in SoundMix mix, long now)
    {
        int heard = 0;
        foreach (SoundVoice voice in InUse)
        {
            voice.Listen(mix, now);
            if (voice.IsHeard)
                heard++;
        }
        for (; heard > SoundMixer.MaxVoices; heard--)
        {
            SoundVoice? least = null;
            foreach (SoundVoice voice in InUse)
                if (voice.IsHeard && (least is null || voice.IsLessThan(least)))
                    least = voice;
            least!.IsHeard = false; // More than MaxVoices are heard, so one was found.
        }
    }

    /// <summary>Lets the voice go. The last one in use takes its place.</summary>
    public void Free(int place)
    {
        _all[place].End();
        Count--;
        (_all[place], _all[Count]) = (_all[Count], _all[place]);
    }

    void Begin(in SoundCommand command, long now)
    {
        if (Count < MostPlaying)
        {
            _all[Count].Start(command, now, _order++, others: InUse);
            Count++;
        }
        else if (command.Play != 0)
            command.Source.TellEnd(command.Play);
    }

    void CutAll(SoundSource source, bool alsoShort)
    {
        for (int i = Count - 1; i >= 0; i--)
            if (_all[i].Belongs(source) && (alsoShort || _all[i].IsFollowed))
                Cut(i);
    }

    void Cut(int place)
    {
        SoundVoice voice = _all[place];
        bool wasStill = voice.IsStill;
        voice.Cut();
        // A voice that never sounded has nothing to fade, and after a long pause of the device there may be hundreds.
        if (wasStill)
            Free(place);
    }
}
