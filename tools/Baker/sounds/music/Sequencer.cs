/// <summary>Lets the instruments play a score.</summary>
sealed class Sequencer(IReadOnlyDictionary<string, SoundRecipe> instruments)
{
    /// <summary>All instruments are equally loud by themselves, so the gains of a score can be read.</summary>
    const double InstrumentDecibels = -20;

    /// <summary>How much of its time a note is held, or it would run into the next one.</summary>
    const double HeldPart = 0.96;

    // These make the players sound human: they are never exactly together, and no two notes are equally loud.
    const double MostLateSeconds = 0.006,
        SoftestStroke = 0.94,
        StrokesDiffer = 0.12;

    const int Echoes = 3;
    const double EchoBeats = 0.75;

    /// <summary>A player in the middle is as loud in each ear as a sound without any place.</summary>
    const double BothEars = 1.41;

    /// <summary>Every part has the same seed, or one would change with another.</summary>
    const int Seed = 5;

    static readonly Throat _singer = new() { pitch = 1, breath = 0.15f };

    readonly Synthesiser _synthesiser = new(instruments);

    public float[][] Play(Score score)
    {
        var mix = new LoopMix((int)Math.Round(score.beats * 60 / score.tempo * Synthesiser.Rate));
        foreach (IGrouping<Part, Played> notes in score.notes.GroupBy(static note => note.Part))
            Play(score, notes.Key, [.. notes], mix);
        return mix.Finish(score.roomSeconds, score.loudness);
    }

    void Play(Score score, Part part, Played[] notes, LoopMix mix)
    {
        if (!instruments.TryGetValue(part.instrument, out SoundRecipe? recipe))
            throw new FormatException($"There is no instrument \"{part.instrument}\".");
        float[] usual = Render(part, recipe, notes.Average(static note => note.Pitch), 1);
        double level = part.gain * Loudness.Gain(InstrumentDecibels - Loudness.Loudest(usual)),
            angle = (part.pan + 1) * Math.PI / 4,
            toLeft = Math.Cos(angle) * BothEars,
            toRight = Math.Sin(angle) * BothEars;
        var rendered = new Dictionary<(int Pitch, int Milliseconds), float[]>();
        var random = new Random(Seed);
        foreach (Played note in notes)
        {
            double start = Seconds(score, note.Start),
                held = Seconds(score, note.Start + note.Beats) - start;
            var key = (note.Pitch, (int)(held * 1000));
            if (!rendered.TryGetValue(key, out float[]? sound))
            {
                sound = Render(part, recipe, note.Pitch, held * HeldPart);
                rendered.Add(key, sound);
            }
            start += random.NextDouble() * MostLateSeconds;
            double strength = level * note.Strength * (SoftestStroke + StrokesDiffer * random.NextDouble());
            Add(start, strength, toLeft, toRight);
            // Echoes come from one side and the other in turn.
            for (int echo = 1; part.echo > 0 && echo <= Echoes; echo++)
                Add(
                    start + echo * EchoBeats * 60 / score.tempo,
                    strength * Math.Pow(part.echo, echo),
                    echo % 2 == 1 ? toRight : toLeft,
                    echo % 2 == 1 ? toLeft : toRight
                );

            void Add(double at, double gain, double left, double right) =>
                mix.Add(sound, at, (float)(gain * left), (float)(gain * right), (float)part.room);
        }
    }

    float[] Render(Part part, SoundRecipe recipe, double pitch, double heldSeconds) =>
        _synthesiser.Render(recipe, _singer, part.isDrum ? 1 : Note.Frequency(pitch), heldSeconds);

    static double Seconds(Score score, double beats)
    {
        // A little is added, since a beat that is a sum of thirds may lie just below its whole number.
        double beat = Math.Floor(beats + 1e-6),
            part = Math.Max(0, beats - beat);
        part = part < 0.5 ? part * 2 * score.swing : score.swing + (part - 0.5) * 2 * (1 - score.swing);
        return (beat + part) * 60 / score.tempo;
    }
}
