/*
 * Checks how a clip is built from the bytes of a WAV or Ogg file, and what becomes of it in a
 * mixer. Broken headers must fail at once in FromFile, while damage further inside packed music
 * comes out only in Prepare. The last test plays one clip twice from disk with the file changed in
 * between, which shows whether decoded samples are let go.
 */
using System.Runtime.CompilerServices;
using System.Text;
using Engine;
using Xunit;

public sealed class SoundClipTests
{
    [Fact]
    public void A_wav_file_keeps_its_samples()
    {
        var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        writer.Write("RIFF\0\0\0\0WAVEfmt "u8);
        writer.Write(16);
        writer.Write([1, 0, 1, 0]);
        writer.Write(24000);
        writer.Write(48000);
        writer.Write([2, 0, 16, 0]);
        // A part that nobody needs, of odd length.
        writer.Write("note\u0003\0\0\0abc\0data"u8);
        // The length of the data counts bytes: 24000 samples of two bytes each, one second at the
        // rate given above.
        writer.Write(24000 * 2);
        for (int i = 0; i < 24000; i++)
            writer.Write((short)8192);
        SoundClip clip = SoundClip.FromFile("knock", file.ToArray());
        Assert.Equal((24000, 1, 1.0), (clip.Frames, clip.Channels, clip.Seconds));
        var mixer = new SoundMixer();
        mixer.Source(clip).Play();
        float[] heard = mixer.Left(48010);
        // 8192 of 32768 is 0.25. The mixer runs at 48000 frames a second, so frame 24000 lies in
        // the middle of the clip.
        Assert.Equal(0.25f, heard[24000], 0.001f);
        // One second of file must last 48000 mixer frames, although the file has only 24000.
        Assert.True(heard[47990] > 0 && heard[48001] == 0);
    }

    [Theory]
    [InlineData("", "neither")]
    [InlineData("hello", "neither")]
    [InlineData("RIFF", "cut off")]
    [InlineData("OggS", "cut off")]
    [InlineData("OggS, then 22 bytes more..", "cut off")]
    [InlineData("OggS, then 22 bytes more..\0\u0001vorbis1234", "cut off")]
    [InlineData("RIFF\0\0\0\0WAVEdata\u0002\0\0\0xx", "16 bits")]
    public void A_broken_file_is_named(string file, string problem)
    {
        var mistake = Assert.Throws<InvalidDataException>(() =>
            SoundClip.FromFile("knock", Encoding.Latin1.GetBytes(file))
        );
        Assert.Contains("\"knock\"", mistake.Message);
        Assert.Contains(problem, mistake.Message);
    }

    [Fact]
    public async Task Damaged_music_is_reported_and_still_comes_to_its_end()
    {
        // Two seconds of music. The damage begins at byte 200, behind what FromFile reads, so the
        // clip can still be made.
        byte[] file = Sounds.Ogg(Sounds.Sine(100, 96000));
        file.AsSpan(200, 2000).Fill(7);
        SoundClip clip = SoundClip.FromFile("tune", file);
        var mixer = new SoundMixer();
        SoundSource source = mixer.Source(clip);
        source.Play();
        var mistake = await Assert.ThrowsAsync<InvalidDataException>(clip.Prepare);
        Assert.Contains("\"tune\"", mistake.Message);
        // A thousand frames more than the clip has: a source must not wait forever for samples
        // that can't be decoded.
        mixer.Left(97000);
        Assert.False(source.IsPlaying);
    }

    /// <summary>There are dozens of tracks, and whoever plays for an evening hears most of them.</summary>
    [Fact]
    public void Music_that_is_over_leaves_the_memory()
    {
        const int Frames = 11 * SoundMixer.Rate;
        string folder = Directory.CreateTempSubdirectory().FullName,
            file = Path.Combine(folder, "tune.ogg");
        try
        {
            File.WriteAllBytes(file, Sounds.Ogg(Sounds.Sine(100, Frames)));
            SoundClip clip = SoundClip.FromDisk("tune", file);
            // A sine of level 0.5 has a strength of 0.5 / √2, about 0.354. The second one, of
            // level 0.1, has about 0.071, so the two ranges can't be confused.
            Assert.InRange(Play(clip), 0.3, 0.4);
            // Nothing of the first file is left, or the second one would not be heard.
            File.WriteAllBytes(file, Sounds.Ogg(Sounds.Sine(100, Frames, level: 0.1f)));
            GC.Collect();
            Assert.InRange(Play(clip), 0.06, 0.08);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>A method of its own, or the test itself would keep the music in memory.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static double Play(SoundClip clip)
    {
        clip.Prepare().Wait();
        var mixer = new SoundMixer();
        mixer.Source(clip).Play();
        return mixer.Left(SoundMixer.Rate).Strength();
    }
}
