using SkiaSharp;

namespace Engine.Tests;

public class AnimatedPictures
{
    /// <summary>Gradients fill the table of codes several times over, so that every length of code is used.</summary>
    [Fact]
    public void A_film_is_read_back_as_it_was_taken()
    {
        const int width = 200, height = 120;
        byte[][] frames = [Frame(0), Frame(90)];
        using var codec = SKCodec.Create(new MemoryStream(AnimatedPicture.Encode(frames, width, height, 10)));
        Assert.Equal((width, height, 2, 100), (codec.Info.Width, codec.Info.Height, codec.FrameCount, codec.FrameInfo[1].Duration));
        for (int frame = 0; frame < frames.Length; frame++)
        {
            using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
            Assert.Equal(SKCodecResult.Success, codec.GetPixels(bitmap.Info, bitmap.GetPixels(), new SKCodecOptions(frame)));
            var read = bitmap.GetPixelSpan().ToArray();
            int worst = frames[frame].Zip(read, (wanted, got) => Math.Abs(wanted - got)).Max();
            Assert.True(worst < 30, $"a colour of frame {frame} is off by {worst}");
        }

        static byte[] Frame(int blue) => [.. Enumerable.Range(0, width * height).SelectMany(i => new[] { (byte)(i % width), (byte)(i / width * 2), (byte)blue, (byte)255 })];
    }
}
