using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// The shaders of the town, each compiled when it is first asked for. Colours are square roots of light, so one root replaces gamma
/// correction. A software renderer runs both branches of an "if" for every pixel: what differs much is a program of its own.
/// </summary>
static class Programs
{
    public const int GroundUnit = 1, NoiseUnit = 2, SunUnit = 3, GrowthUnit = 4, CloudUnit = 5;

    static uint _noVertices;

    public static readonly ByHour
        Model = new(Placed + ModelVertex, ModelFragment),
        Soil = new(LandVertex, LandFragment, "SOIL"),
        Floors = new(LandVertex, LandFragment, "FLOORS"),
        Masonry = new(LandVertex, LandFragment, "MASONRY"),
        Sea = new(SeaVertex, SeaFragment, "BODY", "SURF"),
        CalmSea = new(SeaVertex, SeaFragment, "BODY"),
        Surf = new(SeaVertex, SeaFragment, "SURF");

    public static Shader ModelShadow => field ??= Make(Placed + ShadowVertex, "void main() {}");
    public static Shader LandShadow => field ??= Make("layout(location=0) in vec3 P; vec3 placed() { return P; }" + ShadowVertex, "void main() {}");
    public static Shader Outline => field ??= Make(Placed + OutlineVertex, "uniform vec4 Ink; out vec4 colour; void main() { colour = Ink; }");
    public static Shader GroundLight => field ??= Make(WholePicture, GroundLightFragment);
    public static Shader Crowd => field ??= Make(CrowdVertex, CrowdFragment);
    public static Shader Veil => field ??= Make(VeilVertex, VeilFragment);
    public static Shader Puff => field ??= Make(VeilVertex, PuffFragment);
    public static Shader Whole => field ??= Make(WholePicture, "in vec2 uv; out vec4 colour; uniform sampler2D Picture; void main() { colour = vec4(texture(Picture, uv).rgb, 1); }");
    public static Shader Smooth => field ??= Make(WholePicture, SmoothFragment);
    public static Shader Shrink => field ??= Make(WholePicture, ShrinkFragment);
    public static Shader Smear => field ??= Make(WholePicture, SmearFragment);
    public static Shader Compose => field ??= Make(WholePicture, ComposeFragment);

    static readonly Func<Shader>[] InEveryTown =
    [
        .. ((ByHour[])[Model, Soil, Floors, Masonry, Sea]).SelectMany(program =>
            (Func<Shader>[])[() => program.At(Daylight.Day), () => program.At(Daylight.Dark)]),
        () => Veil, () => Puff, () => Crowd, () => Smooth, () => Shrink, () => Smear, () => Compose,
    ];

    static int _prepared;

    /// <summary>
    /// Makes one of the programs that every town needs sooner or later; false once all are there. The driver of a graphics card takes its time
    /// over each: all in the town's first picture, or one when a building is first taken up, would be felt.
    /// </summary>
    public static bool PrepareNext()
    {
        if (_prepared == InEveryTown.Length) return false;
        InEveryTown[_prepared++]();
        return true;
    }

    /// <summary>A program without moon and lamps by day, and one with them.</summary>
    public sealed class ByHour
    {
        static readonly List<ByHour> All = [];

        readonly Func<Shader> _makeDay, _makeNight;
        Shader? _day, _night;

        public ByHour(string vertex, string fragment, params string[] variants)
        {
            _makeDay = () => Make(vertex, fragment, variants);
            _makeNight = () => Make(vertex, fragment, [.. variants, "NIGHT"]);
            All.Add(this);
        }

        public Shader At(in Daylight light) => light.Night > 0 ? _night ??= _makeNight() : _day ??= _makeDay();

        /// <summary>Makes one program that will be needed when day and night change; all of them in one frame would hold it up.</summary>
        public static void PrepareNext()
        {
            foreach (var program in All)
            {
                if (program._day == null == (program._night == null)) continue;
                program._day ??= program._makeDay();
                program._night ??= program._makeNight();
                return;
            }
        }
    }

    static Shader Make(string vertex, string fragment, params string[] variants)
    {
        var head = string.Concat(variants.Select(variant => $"#define {variant}\n")) + Head;
        var shader = new Shader(head + vertex, head + fragment);
        shader.Use();
        shader.Set("Ground", GroundUnit);
        shader.Set("Noise", NoiseUnit);
        shader.Set("Sun", SunUnit);
        shader.Set("Growth", GrowthUnit);
        shader.Set("Clouds", CloudUnit);
        return shader;
    }

    public static void Bind(int unit, uint texture)
    {
        Gpu.Gl.ActiveTexture(TextureUnit.Texture0 + unit);
        Gpu.Gl.BindTexture(TextureTarget.Texture2D, texture);
        Gpu.Gl.ActiveTexture(TextureUnit.Texture0);
    }

    /// <summary>Runs a program without vertices of its own over all pixels.</summary>
    public static void FillPicture()
    {
        if (_noVertices == 0) _noVertices = Gpu.Gl.GenVertexArray();
        Gpu.Gl.BindVertexArray(_noVertices);
        Gpu.Gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
    }

    /// <summary>Two channels of soft noise that tiles.</summary>
    public static uint MakeNoise()
    {
        const int size = 128;
        var data = new byte[size * size * 2];
        for (int channel = 0; channel < 2; channel++)
        {
            var sums = new float[size * size];
            for (int cells = 4; cells <= 32; cells *= 2)
                for (int i = 0; i < sums.Length; i++)
                {
                    float x = i % size * cells / (float)size, y = i / size * cells / (float)size;
                    float At(int right, int up) => Scatter.Of(((int)x + right) % cells, ((int)y + up) % cells, cells + channel);
                    static float Eased(float t) => t * t * (3 - 2 * t);
                    sums[i] += float.Lerp(float.Lerp(At(0, 0), At(1, 0), Eased(x % 1)), float.Lerp(At(0, 1), At(1, 1), Eased(x % 1)),
                        Eased(y % 1)) / cells;
                }
            float low = sums.Min(), high = sums.Max();
            for (int i = 0; i < sums.Length; i++) data[i * 2 + channel] = (byte)(255 * (sums[i] - low) / (high - low));
        }
        return Gpu.Texture(InternalFormat.RG8, PixelFormat.RG, size, size, data, wrap: GLEnum.Repeat);
    }

    const string Head = """
        uniform mat4 View;
        uniform vec3 Eye, ToSun, SunColour, FillColour, SkyColour, BounceColour, FogColour;
        uniform vec4 Island;        // its corner, and 1 / its size
        uniform vec2 InSun;         // the part that it takes of the sun's picture
        uniform vec2 Shift;
        uniform float Night, Moon, Lamps, Time, FogStart, Pixel;      // pixel: how much of a tile one covers
        uniform sampler2D Ground, Noise, Growth;
        uniform sampler2DShadow Sun;
        const vec3 LampColour = vec3(1.0, .66, .28), Closed = vec3(.32, .27, .34);
        const vec3 ToFill = vec3(.89, .346, -.297);       // a weak second light on the sides that the sun misses
        // What the moon makes of the colours of the day, on the ground as on models: sand turns violet, stone blue, wood umber, lawn deep green.
        const mat3 NightColours = mat3(.55, .09, .125, -.29, .235, -.13, .165, .16, .79);
        // A dark yellow would be olive: what is strongly yellow turns to old gold instead.
        vec3 byNight(vec3 c, float lamp) {
            float yellow = max(min(c.r, c.g) - c.b - .25, 0.0);
            return mix(c, max(NightColours * c + yellow * vec3(.55, .22, .06), 0.0), Moon * (1.0 - lamp));
        }
        float fog(vec3 w) { return clamp((distance(w, Eye) - FogStart) / 75.0, 0.0, .45); }
        vec2 onIsland(vec2 w) { return (w - Island.xy) * Island.zw; }
        vec3 inSun(vec3 w, float bias) { return vec3(onIsland(w.xz + w.y * Shift) * InSun, 1.0 - (w.y + bias + 1.0) / 32.0); }

        """;

    const string Placed = """
        layout(location=0) in vec3 P; layout(location=4) in vec4 X; layout(location=5) in vec4 Y; layout(location=6) in vec4 Z;
        vec3 placed() { vec4 p = vec4(P, 1); return vec3(dot(p, X), dot(p, Y), dot(p, Z)); }

        """;

    const string ModelVertex = """
        layout(location=1) in vec4 N; layout(location=2) in vec4 C; layout(location=3) in vec4 Extras;
        uniform vec4 Tint, Mark; uniform vec2 Own; uniform float Bias, Unshaded;
        out vec3 shade, lit, at;
        void main() {
            vec3 w = placed(), n = normalize(vec3(dot(N.xyz, X.xyz), dot(N.xyz, Y.xyz), dot(N.xyz, Z.xyz)));
            vec2 s = abs(fract(Time * vec2(.27, .21) + vec2(X.w, Z.w) * vec2(.14, .09) + P.yx * .16) * 2.0 - 1.0);      // wind: a softened zigzag
            w.xz += Extras.z * (s * s * (3.0 - 2.0 * s) - .5) * .09;
            gl_Position = View * vec4(w, 1);
            float open = C.a;
            vec3 sky = mix(BounceColour, SkyColour, n.y * .5 + .5) * mix(Closed, vec3(1), open), c = C.rgb;
            sky += FillColour * (max(dot(n, ToFill), 0.0) * (.5 + .5 * open));
        #ifdef NIGHT
            float lamp = textureLod(Ground, onIsland(w.xz + n.xz * .15), 0.0).a * Lamps * clamp(1.1 - .45 * P.y, 0.0, 1.0);
            sky = mix(sky, LampColour * (.4 + .6 * open), lamp);
            c = byNight(c, lamp);
        #endif
            vec3 sun = SunColour * max(dot(n, ToSun), 0.0) * (.45 + .55 * open);
            shade = c * sqrt(sky);
            lit = c * sqrt(sky + sun);
        #ifdef NIGHT
            vec3 glow = mix(C.rgb * 1.15, vec3(1.0, .83, .46), Extras.y);
            shade = mix(shade, glow, Extras.x * Night * Own.x);
            lit = mix(lit, glow, Extras.x * Night * Own.x);
        #endif
            shade = mix(shade, C.rgb, Unshaded);
            lit = mix(lit, C.rgb, Unshaded);
            float f = fog(w);
            shade = mix(mix(shade * Tint.rgb, FogColour, f), Mark.rgb, Mark.a);
            lit = mix(mix(lit * Tint.rgb, FogColour, f), Mark.rgb, Mark.a);
            at = inSun(w + n * .04, Bias + Own.y + Extras.z * .25);      // leaves are thin and lie close to their own shadow
        }
        """;

    const string ModelFragment = """
        in vec3 shade, lit, at; out vec4 colour; uniform float Opacity;
        void main() { colour = vec4(mix(shade, lit, texture(Sun, at)), 1) * Opacity; }
        """;

    const string ShadowVertex = "void main() { gl_Position = vec4(inSun(placed(), 0.0) * 2.0 - 1.0, 1); }";

    const string OutlineVertex = """
        uniform vec2 Aside;
        void main() { gl_Position = View * vec4(placed(), 1); gl_Position.xy += Aside * gl_Position.w; }
        """;

    const string WholePicture = """
        out vec2 uv;
        void main() { uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0; gl_Position = vec4(uv * 2.0 - 1.0, 0, 1); }
        """;

    const string GroundLightFragment = """
        in vec2 uv; out vec4 colour;
        uniform sampler2D Painted; uniform vec2 Corner; uniform float Heights[12], Softness;
        void main() {
            vec4 m = texelFetch(Painted, ivec2(gl_FragCoord.xy - Corner), 0);
            vec2 w = uv / Island.zw + Island.xy;
            vec3 at = inSun(vec3(w.x, Heights[int(m.b * 255.0 + .5)], w.y), .055);
            float sum = 0.0;
            for (int i = 0; i < 10; i++) {
                float r = sqrt((float(i) + .5) / 10.0) * Softness, a = float(i) * 2.39996;
                sum += texture(Sun, at + vec3(vec2(cos(a), sin(a)) * r * Island.zw * InSun, 0));
            }
            colour = vec4(m.r, m.g, sum / 10.0, m.a);
        }
        """;

    const string LandVertex = """
        layout(location=0) in vec3 P; layout(location=1) in vec4 N;
        out vec3 at; out float up; out vec4 f;        // stuff, sun, fog, fill
        void main() {
            gl_Position = View * vec4(P, 1);
            at = P;
            up = N.y;
            f = vec4(N.w, max(dot(N.xyz, ToSun), 0.0), fog(P), max(dot(N.xyz, ToFill), 0.0));
        }
        """;

    const string LandFragment = """
        in vec3 at; in float up; in vec4 f; out vec4 colour; uniform float Unshaded;
        const vec3 Sand = vec3(.925, .83, .67), Wet = vec3(.74, .60, .44), Rock = vec3(.87, .75, .60), Coping = vec3(.97, .91, .79);
        const vec3 GrassA = vec3(.38, .67, .33), GrassB = vec3(.56, .79, .36), WildA = vec3(.24, .50, .31), WildB = vec3(.44, .62, .30);
        const vec3 Slab = vec3(.93, .83, .69), Asphalt = vec3(.47, .50, .55), Plank = vec3(.82, .60, .37);
        const vec3 CliffA = vec3(.70, .59, .45), CliffB = vec3(.93, .81, .61), Dune = vec3(.80, .76, .53), Petal = vec3(1, .97, .86), Dry = vec3(.70, .76, .36);
        // Stones in courses, each with a shade of its own and dark joints.
        // From afar, where these are thinner than a pixel, they become wide and faint.
        float courses(vec2 p, vec2 size, vec2 joint) {
            vec2 wide = min(joint + size * Pixel * .8, vec2(.3));
            p *= size;
            p.x += floor(p.y) * .5;
            vec2 gap = smoothstep(.5 - wide, vec2(.5), abs(fract(p) - .5)) * joint / wide;
            return (.93 + .1 * fract(dot(floor(p), vec2(.618, .377)) * (floor(p.y) * .31 + 1.7))) * (1.0 - .24 * max(gap.x, gap.y));
        }
        // A tread from its back, in the shade of the next step, to its bright front edge; or a riser.
        vec3 stair(float front) {
            vec3 tread = mix(Slab * mix(.78, 1.0, smoothstep(.02, .16, front)), Coping * 1.06, smoothstep(.78, .86, front));
            return mix(Slab * vec3(.66, .62, .64), tread, up);
        }
        void main() {
            vec4 m = texture(Ground, onIsland(at.xz));
        #ifdef MASONRY
            vec3 c = f.x < 1.5 ? Rock * courses(vec2(at.x + at.z, at.y + .047), vec2(1.7, 6), vec2(.06, .1))
                : f.x < 2.5 || f.x > 4.5 ? Coping
                : f.x < 3.5 ? Plank * courses(at.xz, vec2(.5, 4), vec2(.015, .16)) : stair(f.x * 1.25 - 4.5);
            vec2 n = texture(Noise, vec2((at.x + at.z) * .17, at.y * .11 + (at.x - at.z) * .03)).rg;
            vec3 cliff = mix(CliffA, CliffB, floor(n.r * 5.0 + sin(at.y * 5.0 + n.g * 9.0) * .45) * .25);
            c = f.x < 5.5 ? c : f.x < 6.5 ? cliff : mix(WildA, WildB, .3 + .4 * up);
            m.g = f.x < 2.5 || f.x > 5.5 ? max(m.g, .6) : 1.0;
            m.b = f.x < 3.5 || f.x > 5.5 ? m.b : .9;     // the ground under stairs lies in their own shadow
        #endif
        #ifdef FLOORS
            vec3 c = f.x < 8.5 ? Slab * courses(at.xz, vec2(2, 3), vec2(.06, .09)) : Asphalt;
        #endif
        #ifdef SOIL
            // What grows reaches over the edge of the lawn blade by blade.
            vec2 n = texture(Noise, at.xz * .07).rg, grown = texture(Growth, at.xz * .125).rg - .5;
            float dry = smoothstep(.03, .108, at.y + (n.g - .5) * .014), edge = m.r * dry + (n.r - .5) * .13 + grown.r * min(.36, m.r * 2.4);
            float grass = smoothstep(.235, .265, edge), wild = smoothstep(.62, .88, m.r + (n.r - .5) * .2);
            vec3 lawn = mix(GrassA, GrassB, n.g) * (1.0 + .018 * sign(fract((floor(at.x) + floor(at.z)) * .5) - .25) + .26 * grown.r);
            lawn = mix(lawn, Dry, clamp(1.45 - 3.5 * m.r, 0.0, .8));
            lawn = mix(lawn, Petal, smoothstep(.36, .46, grown.r));
            vec3 sand = mix(Sand, Dune, smoothstep(.06, .2, m.r) * (.2 + .6 * n.g)) * (.97 + .05 * n.r + .42 * grown.g);
            sand *= 1.0 - .16 * smoothstep(.14, .25, edge) * (1.0 - grass);       // the lawn stands a little higher
            vec3 ground = mix(Wet, sand, min(dry, smoothstep(.0, .055, m.r + (n.g - .5) * .035)));
        #ifdef NIGHT
            // Sand is golden in a low sun and violet in its shadow, as long as that sun is seen.
            ground *= mix(vec3(1), mix(vec3(1, .94, 1.14), vec3(1.06, 1.07, .95), m.b), 4.0 * Night * (1.0 - Night) * min(1.0, SunColour.r * 1.5));
        #endif
            vec3 c = mix(ground, mix(lawn, mix(WildA, WildB, smoothstep(.28, .74, n.g * .8 + n.r * .2)), wild), grass);
        #endif
            vec3 light = SkyColour * mix(Closed, vec3(1), m.g) + FillColour * f.w + SunColour * (f.y * m.b);
        #ifdef NIGHT
            light = mix(light, LampColour, m.a * Lamps);
            c = byNight(c, m.a * Lamps);
        #endif
            c *= max(sqrt(light), Unshaded);
            colour = vec4(mix(c, FogColour, f.z), 1);
        }
        """;

    const string SeaVertex = "layout(location=0) in vec3 P; out vec2 at; void main() { gl_Position = View * vec4(P, 1); at = P.xz; }";

    // The surf (foam and the net of light) can be drawn alone over a kept picture of the calm sea.
    const string SeaFragment = """
        in vec2 at; out vec4 colour;
        const vec3 Shallow = vec3(.52, .93, .86), Mid = vec3(.13, .76, .80), Deep = vec3(.04, .47, .69), Sand = vec3(.90, .86, .66);
        void main() {
            vec2 uv = onIsland(at);
            vec4 m = mix(vec4(1, 0, 1, 0), texture(Ground, uv), float(uv == clamp(uv, 0.0, 1.0)));       // outside: the open sea
            float a = texture(Noise, at * .085 + Time * vec2(.010, .006)).r, b = texture(Noise, at * .13 - Time * vec2(.007, .011)).g;
            vec3 light = SkyColour + SunColour * (.35 + .45 * m.b) + LampColour * (m.a * Lamps * .6);
            light = sqrt(mix(vec3(dot(light, vec3(.3, .5, .2))), light, .2));       // water keeps its own colour at sunset
            colour = vec4(0);
        #ifdef BODY
            vec3 c = mix(Shallow, Mid, smoothstep(.02, .34, m.r + (a - .5) * .06));
            c = mix(c, Deep, smoothstep(.25, 1.1, m.r + (b - .5) * .22));
            c = mix(Sand, c, smoothstep(-.05, .45, m.r * 8.0));
            c *= 1.0 + .045 * sin(dot(at, vec2(-.9, 1.3)) + 6.0 * (a + b));
        #ifdef NIGHT
            c = mix(byNight(c, m.a * Lamps * .5), vec3(.95, .70, .42), smoothstep(.3, 1.0, m.a) * Lamps * .55);
        #endif
            colour = vec4(mix(c * .95 * light, FogColour, .22), 1);
            // The moon lays a path of broken glints towards the eye, and the low sun another on its own side. By day there are a few everywhere.
            vec2 p = vec2(dot(at, vec2(.7071)), dot(at, vec2(-.7071, .7071)) * 3.4), cell;
            p.x = p.x * 1.1 + floor(p.y) * .37;
            cell = floor(p);
            float aside = abs((cell.x - cell.y * .37) * .91 - dot(Eye.xz, vec2(.7071)) + 45.0 * (1.0 - Night));
            vec2 chance = fract(sin(dot(cell, vec2(12.99, 78.23))) * vec2(4375.85, 2257.81));
            float many = max(.05 - .04 * Night, Night * (.8 - aside * .09)), size = (.08 + .3 * chance.y * chance.y) * min(1.0, .6 + many);
            p = abs(p - cell - .5 - vec2(.9 - 2.0 * size, .2) * (fract(chance * 7.0) - .5));
            float glint = smoothstep(0.0, .15, size * step(chance.x, many) - p.x - p.y * p.y * 3.0);
            colour.rgb = mix(colour.rgb, mix(vec3(.9, 1, 1), vec3(.6, .77, 1) + SunColour.r * vec3(.3, .1, -.25), min(1.0, Night * 2.0)), glint * .8 * smoothstep(.15, .6, m.r));
        #endif
        #ifdef SURF
            // A wave runs up the sand as a lace of foam and thins out; a second, fainter one follows it.
            float swell = sin(Time * .9 + (a - .5) * 5.0), edge = (1.0 - m.g) * 2.0 + (b - .5) * .22, lace = texture(Noise, at * .34 + Time * vec2(.004, -.006)).g;
            float wave = edge - .09 - .05 * swell, next = edge - .46 + .13 * swell;
            float net = smoothstep(-.13, -.03, -abs(lace - .25 - .5 * a)) * smoothstep(-.60, -.08, -wave);
            float white = smoothstep(-.03, .0, wave) * max(smoothstep(-.11, -.03, -wave), .8 * net);
            white = max(white, .55 * smoothstep(-.045, .0, -abs(next) - .09 * abs(a + lace - 1.0)) * (.7 - .3 * swell));
            white = white * .92 + smoothstep(-.09, .0, -abs(a + b - 1.0)) * .17 * max(0.0, 1.0 - m.r * 2.5);
            vec3 foam = mix(light, FogColour, .22);
        #ifdef NIGHT
            foam = byNight(foam, m.a * Lamps);
        #endif
            colour = mix(colour, vec4(foam, 1), white);
        #ifdef NIGHT
            // The light of a lamp trembles: it breaks into bars that run towards the eye.
            float bars = smoothstep(-.1, .7, sin(dot(at, vec2(8.5, -8.5)) + 9.0 * (a - b) - Time * 1.6));
            colour = mix(colour, vec4(1, .86, .56, 1), smoothstep(.3, .9, m.a) * Lamps * bars * .8);
        #endif
        #endif
        }
        """;

    // The pictures were lit by a studio's sun, so they take the share of the present light in that.
    const string CrowdVertex = """
        layout(location=0) in vec4 P; layout(location=1) in vec4 S; layout(location=2) in float Width;
        uniform vec3 Right; uniform vec2 Cell; uniform float Rise;
        out vec2 uv; out vec3 lit, added; out float shown, lamp;
        const vec3 Studio = vec3(1.02, .95, .93);
        void main() {
            vec2 corner = vec2(.5 + (float(gl_VertexID & 1) - .5) * Width, gl_VertexID >> 1), off = (corner - vec2(.5, .27)) * S.z;
            uv = S.xy + corner * Cell;
            vec3 w = P.xyz + Right * off.x + vec3(0, off.y * Rise, 0);
            gl_Position = View * vec4(w, 1);
            vec4 nearer = View * vec4(w + normalize(Eye - w) * S.w, 1);
            gl_Position.z = nearer.z / nearer.w * gl_Position.w;
            vec4 m = textureLod(Ground, onIsland(P.xz), 0.0);
            m.gb = mix(m.gb, vec2(1), vec2(.7, .4));        // the head is higher up than what lies in the shade
            vec3 sky = mix(BounceColour, SkyColour, .6) * mix(Closed, vec3(1), m.g) + FillColour * .4;
            lamp = m.a * Lamps;
            sky = mix(sky, LampColour * .8, lamp);
            float f = fog(P.xyz);
            lit = sqrt(sky + SunColour * .5 * m.b) / Studio * (1.0 - f);
            added = FogColour * f;
            shown = P.w;
        }
        """;

    const string CrowdFragment = """
        in vec2 uv; in vec3 lit, added; in float shown, lamp; out vec4 colour; uniform sampler2D Picture;
        void main() { vec4 c = texture(Picture, uv, -.4); colour = vec4(byNight(c.rgb, max(lamp, .35)) * lit + added * c.a, c.a) * shown; }
        """;

    const string VeilVertex = """
        layout(location=0) in vec3 P; layout(location=1) in vec4 F; layout(location=2) in vec4 C;
        out vec4 form, ink;
        void main() { gl_Position = View * vec4(P, 1); form = F; ink = C; }
        """;

    const string VeilFragment = """
        in vec4 form, ink; out vec4 colour;
        void main() {
            vec2 root = sqrt(abs(form.xy));
            colour = ink * clamp((1.0 - mix(dot(form.xy, form.xy), root.x + root.y, form.z)) * form.w, 0.0, 1.0);
        }
        """;

    const string PuffFragment = """
        in vec4 form, ink; out vec4 colour; uniform sampler2D Clouds;
        void main() {
            vec2 cloud = texture(Clouds, form.xy).rg;
            colour = vec4(ink.rgb * mix(vec3(.70, .73, .85), vec3(1), cloud.r), ink.a) * cloud.g;
        }
        """;

    // Keeps what is brighter than the threshold.
    const string ShrinkFragment = """
        in vec2 uv; out vec4 colour; uniform sampler2D Picture; uniform vec2 Texel; uniform float Threshold, Knee;
        vec3 bright(float x, float y) {
            vec3 c = texture(Picture, uv + vec2(x, y) * Texel).rgb;
            return c * smoothstep(Threshold - .001, Threshold * (1.0 + Knee), dot(c, vec3(.4, .5, .1)));
        }
        void main() { colour = vec4((bright(-.25, -.25) + bright(.25, -.25) + bright(-.25, .25) + bright(.25, .25)) * .25, 1); }
        """;

    // A bell over thirteen pixels, read two at a time.
    const string SmearFragment = """
        in vec2 uv; out vec4 colour; uniform sampler2D Picture; uniform vec2 Step;
        vec4 both(float far) { return texture(Picture, uv - Step * far) + texture(Picture, uv + Step * far); }
        void main() { colour = texture(Picture, uv) * .16 + both(1.44) * .264 + both(3.36) * .123 + both(5.29) * .033; }
        """;

    const string ComposeFragment = """
        in vec2 uv; out vec4 colour; uniform sampler2D Picture, Soft; uniform float Bloom, Blur, Grey;
        void main() {
            vec4 sharp = texelFetch(Picture, ivec2(gl_FragCoord.xy), 0);
            vec3 soft = texture(Soft, uv).rgb, c = mix(sharp.rgb, soft, Blur);
            c += (1.0 - c) * soft * vec3(1, .85, .55) * Bloom;
            colour = vec4(mix(c, vec3(dot(c, vec3(.3, .59, .11))), Grey), sharp.a);
        }
        """;

    // Looks at four neighbours, and blends along an edge only where the contrast is high.
    const string SmoothFragment = """
        in vec2 uv; out vec4 colour; uniform sampler2D Picture; uniform vec2 Texel;
        float luma(vec3 c) { return dot(c, vec3(.3, .59, .11)); }
        void main() {
            ivec2 p = ivec2(gl_FragCoord.xy);
            vec3 m = texelFetch(Picture, p, 0).rgb;
            float lm = luma(m), ln = luma(texelFetch(Picture, p + ivec2(0, 1), 0).rgb), ls = luma(texelFetch(Picture, p - ivec2(0, 1), 0).rgb);
            float le = luma(texelFetch(Picture, p + ivec2(1, 0), 0).rgb), lw = luma(texelFetch(Picture, p - ivec2(1, 0), 0).rgb);
            float low = min(lm, min(min(ln, ls), min(le, lw))), high = max(lm, max(max(ln, ls), max(le, lw)));
            vec2 along = vec2(ls - ln, le - lw);
            along = clamp(along / (min(abs(along.x), abs(along.y)) + .04), -3.0, 3.0) * Texel * .25;
            vec3 blend = .5 * (texture(Picture, uv - along).rgb + texture(Picture, uv + along).rgb);
            colour = vec4(high - low < max(.05, high * .12) ? m : blend, 1);
        }
        """;
}
