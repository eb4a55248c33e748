@echo off
rem Read by play.cmd and test.cmd: says what to install, and fetches the fonts.
set found=
for /f "delims=." %%v in ('dotnet --list-sdks 2^>nul') do if %%v==10 set found=yes
if not defined found (
    echo Sunmere needs the .NET 10 SDK; another version will not do. Install it from https://dotnet.microsoft.com/download/dotnet/10.0 and start this again.
    exit /b 1
)
set DOTNET_CLI_TELEMETRY_OPTOUT=1
set DOTNET_NOLOGO=1
rem Some PC makers and Visual Studio's prompt set it, and the solution has no platform of that name.
set Platform=
call "%~dp0..\content\fonts\restore.cmd"
if not exist "%~dp0..\src\sunmere\bin\Release\net10.0\sunmere.dll" echo Building the game, which takes a minute or two the first time.
exit /b 0
