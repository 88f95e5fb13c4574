/// <summary>Plays a score into a loop. What still sounds at its end goes on at its beginning.</summary>
sealed class Sequencer(IReadOnlyDictionary<string, SoundRecipe> instruments)
{
    static readonly Throat Singer = new() { pitch = 1, breath = 0.15f };

    readonly Synthesiser _synthesiser = new(instruments);

    public float[][] Play(Score score)
    {
        int length = (int)Math.Round(score.beats * 60 / score.tempo * Synthesiser.Rate);
        float[] left = new float[length],
            right = new float[length],
            hallLeft = new float[length],
            hallRight = new float[length];
        foreach (var part in score.notes.GroupBy(note => note.Part))
        {
            if (!instruments.TryGetValue(part.Key.instrument, out SoundRecipe? recipe))
                throw new FormatException($"There is no instrument \"{part.Key.instrument}\".");
            // All instruments are equally loud by themselves, so the gains of a score can be read.
            float[] usual = _synthesiser.Render(
                recipe,
                Singer,
                part.Key.isDrum ? 1 : Note.Frequency(part.Average(note => note.Pitch)),
                1
            );
            double level = part.Key.gain * Math.Pow(10, (-20 - Loudness.Loudest(usual)) / 20);
            double angle = (part.Key.pan + 1) * Math.PI / 4;
            (double toLeft, double toRight) = (Math.Cos(angle) * 1.41, Math.Sin(angle) * 1.41);
            var rendered = new Dictionary<(int, int), float[]>();
            var random = new Random(5);
            foreach (Played note in part)
            {
                double start = Seconds(score, note.Start),
                    held = Seconds(score, note.Start + note.Beats) - start;
                var key = (note.Pitch, (int)(held * 1000));
                if (!rendered.TryGetValue(key, out float[]? sound))
                    rendered[key] = sound = _synthesiser.Render(
                        recipe,
                        Singer,
                        part.Key.isDrum ? 1 : Note.Frequency(note.Pitch),
                        held * 0.96
                    );
                // Nobody plays exactly together.
                double loose = random.NextDouble() * 0.006,
                    strength = level * note.Strength * (0.94 + 0.12 * random.NextDouble());
                Add(start + loose, strength, toLeft, toRight);
                if (part.Key.echo > 0)
                    for (int i = 1; i <= 3; i++)
                        Add(
                            start + loose + i * 45 / score.tempo,
                            strength * Math.Pow(part.Key.echo, i),
                            i % 2 == 1 ? toRight : toLeft,
                            i % 2 == 1 ? toLeft : toRight
                        );

                void Add(double at, double gain, double l, double r)
                {
                    float toL = (float)(gain * l),
                        toR = (float)(gain * r),
                        hall = (float)part.Key.room;
                    for (int i = 0, place = (int)(at * Synthesiser.Rate) % length; i < sound.Length; i++)
                    {
                        left[place] += sound[i] * toL;
                        right[place] += sound[i] * toR;
                        hallLeft[place] += sound[i] * toL * hall;
                        hallRight[place] += sound[i] * toR * hall;
                        if (++place == length)
                            place = 0;
                    }
                }
            }
        }
        AddHall(score.roomSeconds, left, right, hallLeft, hallRight);
        Master(score.loudness, left, right);
        return [left, right];
    }

    static double Seconds(Score score, double beats)
    {
        double beat = Math.Floor(beats + 1e-6),
            part = Math.Max(0, beats - beat);
        part = part < 0.5 ? part * 2 * score.swing : score.swing + (part - 0.5) * 2 * (1 - score.swing);
        return (beat + part) * 60 / score.tempo;
    }

    static void AddHall(double seconds, float[] left, float[] right, float[] hallLeft, float[] hallRight)
    {
        var room = new Room(seconds);
        // The first round only fills the hall with what the end of the loop leaves in it.
        for (int i = Math.Max(0, left.Length - (int)(seconds * 1.5 * Synthesiser.Rate)); i < left.Length; i++)
            room.Next(hallLeft[i], hallRight[i]);
        for (int i = 0; i < left.Length; i++)
        {
            (float l, float r) = room.Next(hallLeft[i], hallRight[i]);
            left[i] += l * 0.5f;
            right[i] += r * 0.5f;
        }
    }

    static void Master(double loudness, float[] left, float[] right)
    {
        for (int tries = 0; tries < 3; tries++)
        {
            float gain = (float)Math.Pow(10, (loudness - Loudness.Mean(left, right)) / 20);
            for (int i = 0; i < left.Length; i++)
                (left[i], right[i]) = (Mastering.Round(left[i] * gain), Mastering.Round(right[i] * gain));
        }
    }
}
