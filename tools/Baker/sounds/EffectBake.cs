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
        var sounds = folder.families.Where(member => member.Family.loudness is not null).SelectMany(member => member.Family.sounds.Select(sound => (member, sound)));
        KeyValuePair<string, BakedSound>[] index = [.. sounds.AsParallel().AsOrdered().Select(one =>
        {
            ((string familyName, SoundFamily family), (string key, SoundRecipe recipe)) = one;
            // An effect is named by what plays it, a voice also by who speaks.
            string name = familyName.Contains('/') ? $"{familyName[(familyName.LastIndexOf('/') + 1)..]}/{key}" : key;
            double loudness = family.loudness!.Value + recipe.louder;
            string hash = BakedFiles<BakedSound>.Hash(shared, SoundFolder.TextOf(recipe), SoundFolder.TextOf(family.voice), $"{loudness}");
            double? seconds = files.Unchanged(name, hash)?.Seconds;
            if (seconds is null)
            {
                float[] samples = Mastering.Finish(synthesiser.Render(recipe, family.voice), loudness);
                using FileStream wav = File.Create(files.FileOf(name));
                WavFile.Write(wav, samples);
                seconds = Math.Round((double)samples.Length / Synthesiser.Rate, 3);
                Interlocked.Increment(ref made);
            }
            PlaySettings own = recipe.play ?? new(), usual = family.play;
            return KeyValuePair.Create(name, new BakedSound
            {
                Family = familyName,
                Seconds = seconds.Value,
                Channel = own.channel ?? usual.channel ?? "SFX",
                Volume = own.volume ?? usual.volume ?? 1,
                PitchVariance = own.pitchVariance ?? usual.pitchVariance ?? 0,
                MaxPolyphony = own.maxPolyphony ?? usual.maxPolyphony ?? 0,
                MinRetriggerInterval = own.minRetriggerInterval ?? usual.minRetriggerInterval ?? 0,
                SpatialBlend = own.spatialBlend ?? usual.spatialBlend ?? 0,
                Hash = hash,
            });
        })];
        files.Write(index);
        return (index.Length, made);
    }
}
