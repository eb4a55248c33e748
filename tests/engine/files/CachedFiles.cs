namespace Engine.Tests;

public class CachedFiles
{
    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    [InlineData(12)]
    [InlineData(-1)]
    public void A_file_that_is_cut_or_garbled_is_made_again(int length)
    {
        string usual = Resources.Cache;
        Resources.Cache = Directory.CreateTempSubdirectory("sunmere").FullName;
        try
        {
            byte[] thing = [.. Enumerable.Range(1, 21).Select(n => (byte)n)];
            int made = 0;
            Get();
            string file = DiskCache.FileOf("models", "hut", "1");
            var kept = File.ReadAllBytes(file);
            File.WriteAllBytes(file, length < 0 ? [.. kept.Reverse()] : kept[..length]);

            Assert.Equal([thing, thing], [Get(), Get()]);
            Assert.Equal(2, made);

            // What cannot be put into its place leaves nothing behind.
            File.Delete(file);
            Directory.CreateDirectory(file);
            Get();
            Assert.Empty(Directory.GetFiles(Path.GetDirectoryName(file)!));

            byte[] Get() => DiskCache.Get("models", "hut", "1", () =>
            {
                made++;
                return thing;
            });
        }
        finally
        {
            Directory.Delete(Resources.Cache, recursive: true);
            Resources.Cache = usual;
        }
    }
}
