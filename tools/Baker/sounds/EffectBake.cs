/// <summary>What the game reads about an effect. Its file has the same name; the rest is how to play it.</summary>
sealed class BakedSound : IBaked
{
    public string Family { get; init; } = "";
    public double Seconds { get; init; }
    public string Channel { get; init; } = "";
    public float Volume { get; init; }
    public float PitchVariance { get; init; }
    public int MaxPolyphony { get; init; }
    public float MinRetriggerInterval { get; init; }
    public float SpatialBlend { get; init; }
    public bool RisesInRow { get; init; }
    public string Hash { get; init; } = "";
}

static class EffectBake
{
    public static (int All, int Made) Run(SoundFolder folder, string output, string program)
    {
        var files = new BakedFiles<BakedSound>(output, ".wav");
        files.Read();
        var synthesiser = new Synthesiser(folder.parts);
        string shared = program + SoundFolder.TextOf(folder.parts);
        int made = 0;
        // An effect is named by what plays it, a voice also by who speaks.
        var sounds = (
            from member in folder.families
            where member.Family.loudness is not null
            from sound in member.Family.sounds
            let speaker = member.Name.Contains('/') ? member.Name[(member.Name.LastIndexOf('/') + 1)..] + "/" : ""
            select (Name: speaker + sound.Key, Recipe: sound.Value, member.Family, FamilyName: member.Name)
        ).ToArray();
        if (sounds.GroupBy(sound => sound.Name).FirstOrDefault(same => same.Count() > 1) is { } twice)
            throw new FormatException(
                $"content/sounds: {twice.Key} is in {string.Join(" and in ", twice.Select(sound => sound.FamilyName))}."
            );
        KeyValuePair<string, BakedSound>[] index =
        [
            .. sounds
                .AsParallel()
                .AsOrdered()
                .Select(sound =>
                {
                    (string name, SoundRecipe recipe, SoundFamily family, string familyName) = sound;
                    // Families without a loudness were left out above.
                    double loudness = family.loudness!.Value + recipe.louder;
                    string hash = BakedFiles<BakedSound>.Hash(
                        shared,
                        SoundFolder.TextOf(recipe),
                        SoundFolder.TextOf(family.voice),
                        $"{loudness}"
                    );
                    double? seconds = files.Unchanged(name, hash)?.Seconds;
                    if (seconds is null)
                    {
                        float[] samples = synthesiser.Render(recipe, family.voice);
                        if (!samples.Any(sample => Math.Abs(sample) > 1e-5f))
                            throw new FormatException($"content/sounds/{familyName}.json: {sound.Name} is silent.");
                        samples = Mastering.Finish(samples, loudness);
                        using FileStream wav = File.Create(files.FileOf(name));
                        WavFile.Write(wav, samples);
                        seconds = Math.Round((double)samples.Length / Synthesiser.Rate, 3);
                        Interlocked.Increment(ref made);
                    }
                    PlaySettings own = recipe.play ?? new(),
                        usual = family.play;
                    return KeyValuePair.Create(
                        name,
                        new BakedSound
                        {
                            Family = familyName,
                            Seconds = seconds.Value,
                            Channel = own.channel ?? usual.channel ?? "SFX",
                            Volume = own.volume ?? usual.volume ?? 1,
                            PitchVariance = own.pitchVariance ?? usual.pitchVariance ?? 0,
                            MaxPolyphony = own.maxPolyphony ?? usual.maxPolyphony ?? 0,
                            MinRetriggerInterval = own.minRetriggerInterval ?? usual.minRetriggerInterval ?? 0,
                            SpatialBlend = own.spatialBlend ?? usual.spatialBlend ?? 0,
                            RisesInRow = own.risesInRow ?? usual.risesInRow ?? false,
                            Hash = hash,
                        }
                    );
                }),
        ];
        files.Write(index);
        return (index.Length, made);
    }
}
